#pragma once
// What bill windows, record forms and list editors do alike when they save and close.
#include "runtime/window/dialogs.h"
#include <functional>

inline constexpr char unsaved_bill_question[] = "正在编辑的单据尚未保存，是否保存?";
inline constexpr char unsaved_changes_question[] = "您所修改的信息尚未保存数据，是否保存?";

enum class save_outcome {
    saved,
    next_record, // saved, and the window has begun a new one
    refused,     // by a check or by the database, and the operator has read why; or he said No, or had changed nothing
};

/// Asks whether to save the bill.
bool confirms_save();

/// Runs the writes as one unit of work; false when the database refused them and the operator has read why.
bool try_commit(const std::function<void()> &writes, const QString &failure_title, message_icon icon);

/// Asks whether to save first, and does so on Yes; true when the window may close.
bool may_close_unsaved(const QString &title, const QString &question, const std::function<save_outcome()> &save);
