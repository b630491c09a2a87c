/*
 * Offers buttons that open toasts, loading dialogs, a tip bubble and dialogs, since these only
 * exist after a call and can't be drawn in place. Each Opener gets a function that runs on demand.
 * The results of the confirm, query and input dialogs are not used here.
 */
import type { ReactNode } from "react";
import { showConfirmDialog, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { DialogBuilder } from "@/base-ui/dialog/dialog-builder";
import { ShowInputDialog } from "@/base-ui/dialog/input-dialog";
import { LoadingDialog } from "@/base-ui/toast/loading-dialog";
import { OverlayTips } from "@/base-ui/toast/overlay-tips";
import { Toast } from "@/base-ui/toast/toast";
import { UiUtils } from "@/base-ui/utils/ui-utils";
import { TextStyles } from "@/theme/text-styles";
import { Opener, Sample } from "./sample";

/**
 * Imitates a save that takes 1.5 seconds. The caller decides how it ends by calling success or
 * fail on the dialog it is handed.
 */
function save(tell: (dialog: LoadingDialog) => void): void {
  const dialog = new LoadingDialog("正在保存");
  dialog.show();
  // Passes on the dialog that is already showing, so the outcome appears in it and not in a second
  // one. The timer is not cancelled if the section goes away.
  setTimeout(() => tell(dialog), 1500);
}

/**
 * Object.assign returns the builder it has filled, so show() runs on it with all fields set.
 */
const askToDelete = () =>
  Object.assign(new DialogBuilder(), {
    title: "删除这张处方？",
    content: "删除后不能恢复",
    positive: "删除",
    negative: "取消",
    positiveTextStyle: TextStyles.t18MM.copyWith({ color: TextStyles.t16NR2.color }),
  }).show();

/**
 * The tip needs the place of the pressed button on the screen, so the measuring is awaited before
 * the tip is shown.
 */
export const DialogsSection = (): ReactNode => (
  <>
    <Sample label="轻提示">
      <Opener text="文字" open={() => Toast.show("已复制")} />
      <Opener text="成功" open={() => Toast.show("保存成功", { success: true })} />
      <Opener text="提醒" open={() => Toast.show("请选择医生", { warning: true })} />
    </Sample>
    <Sample label="等待">
      <Opener text="成功" open={() => save((dialog) => dialog.success("保存成功"))} />
      <Opener text="失败" open={() => save((dialog) => dialog.fail("网络连接不可用", 3000, "保存失败"))} />
    </Sample>
    <Sample label="气泡">
      <Opener
        text="建议售价"
        open={async (button) => OverlayTips.show("按进价加成20%计算", await UiUtils.measureInWindow(button))}
      />
    </Sample>
    <Sample label="对话框">
      <Opener text="告知" open={() => showConfirmDialog("库存不足", "阿莫西林胶囊只有6盒")} />
      <Opener text="询问" open={() => showQueryDialog("保存草稿？", "下次打开时可以继续填写", "保存", "不保存")} />
      <Opener text="删除" open={askToDelete} />
      <Opener text="输入" open={() => ShowInputDialog.show({ title: "新建分组", placeholder: "分组名称" })} />
    </Sample>
  </>
);
