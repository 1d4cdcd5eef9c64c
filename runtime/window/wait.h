#pragma once
#include <QLabel>

/// Says that a long step runs, for as long as the object lives. End it before any message or question.
class w_tipsabc : public QLabel {
public:
    explicit w_tipsabc(const QString &text = "正在处理,请稍候.....");
};
