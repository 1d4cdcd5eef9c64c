#include "forms/numbers.h"

#include "core/bills/numbers.h"
#include "runtime/database/transaction.h"
#include "runtime/window/dialogs.h"

static QString or_full(const QString &number, const char *refusal, message_icon icon)
{
    if (!number.isEmpty())
        return number;
    message_box("提示", refusal, icon);
    return "full";
}

QString f_fph() { return or_full(take_bill_number(), "当日开票单号超出设定范围!", message_icon::stop); }
QString f_income_bh() { return or_full(take_product_number(), "商品编号超出定义范围!", message_icon::information); }

QString next_free_number()
{
    try {
        const QString bh = f_fph();
        if (bh == "full")
            return {};
        if (!bill_exists(bh))
            return bh;
        message_box("", "检测到新增单据编号已经存在！！\r请不要修改电脑日期来录入单据！", message_icon::exclamation);
    } catch (const database_error &error) {
        message_box("错误信息", "不能取得新的单据编号!", message_icon::stop, error.text());
    }
    return {};
}
