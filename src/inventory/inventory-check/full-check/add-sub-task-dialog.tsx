/*
 * Collects the name and the owner of one part of a full check, in a dialog that hands the finished
 * task back to its caller. The fields write into one shared `StockCheckTaskInfo` in place, so a
 * render has to be requested after each change to show it and to update the confirm button.
 * Nothing is sent to the service from here.
 */
import type { ReactNode } from "react";
import { BaseComponent } from "@/base-ui/base-component";
import { DialogBuilder, showDialog } from "@/base-ui/dialog/dialog-builder";
import { DialogButtonBuilder } from "@/base-ui/dialog/dialog-buttons";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { ListSettingEditItem } from "@/base-ui/settings/list-setting-edit-item";
import { showOptionsBottomSheet } from "@/base-ui/sheet/options-sheet";
import { loadToOpen } from "@/base-ui/toast/load-to-open";
import { StringUtils } from "@/base-ui/utils/string-utils";
import { UUIDGen } from "@/common-base-module/uuid";
import { StockCheckTaskInfo } from "@/data/goods/stock-check-task";
import { OrderHeadRow } from "@/inventory/orders/sheet/order-sheet-page";
import { Colors } from "@/theme/colors";
import { TextStyles } from "@/theme/text-styles";
import { ClinicAgent } from "@/user-center/clinic-agent";
import { CHECK_PERMISSION } from "../data/check-codes";

/**
 * The generated `__taskId` tells tasks apart on the device before the service has given them an
 * id; `InventoryCheckAgent` strips it from what it sends.
 */
export const newTask = (): StockCheckTaskInfo =>
  Object.assign(new StockCheckTaskInfo(), { __taskId: UUIDGen.generate() });

/** Lets the user choose the employee who counts a part. Only those who may count are offered. */
export async function chooseOwner(task: StockCheckTaskInfo): Promise<void> {
  // If no staff list comes back, the task keeps the owner it had.
  const staff = await loadToOpen(() => ClinicAgent.getClinicEmployeesV3(true));
  if (!staff) return;
  // `moduleIds` is a comma-separated text. Empty entries are skipped because `Number("")` is 0 and
  // would be looked up as a module id. Employees without `clinicInfo` or `moduleIds` drop out.
  const owners = staff.filter(({ clinicInfo }) =>
    clinicInfo?.moduleIds?.split(",").some((id) => id !== "" && CHECK_PERMISSION.includes(Number(id))),
  );
  // A sheet closed without a choice gives no array, so `index` becomes -1, `owners[-1]` is
  // undefined and the task stays as it is.
  const [index = -1] =
    (await showOptionsBottomSheet({
      title: "选择负责人",
      options: owners.map(({ name = "" }) => name),
      initialSelectIndexes: [owners.findIndex(({ id }) => id === task.ownerId)],
      emptyText: "没有可以盘点的同事",
    })) ?? [];
  const owner = owners[index];
  if (owner) Object.assign(task, { ownerId: owner.id, ownerName: owner.name });
}

interface NameProps {
  title: string;
  hint: string;
  name: string | undefined;
  /**
   * Receives trimmed text, so a name of spaces arrives as an empty string. The row itself refuses
   * an edit that contains an emoji.
   */
  onChanged: (name: string) => void;
}

/** The row with the name of a full check or of one of its parts. */
export const TaskNameRow = ({ title, hint, name, onChanged }: NameProps): ReactNode => (
  <ListSettingEditItem
    bottomLine
    title={title}
    content={name}
    contentHint={hint}
    maxLength={20}
    style={{ paddingHorizontal: 0 }}
    formatter={(oldText, newText) =>
      StringUtils.containsEmoji(newText) ? oldText : oldText ? newText : newText.trim()
    }
    onChanged={(text) => onChanged(text.trim())}
  />
);

interface FieldsProps {
  task: StockCheckTaskInfo;
  onName: (name: string) => void;
  onOwner: () => void;
}

/**
 * Keeps no state: both callbacks leave it to the parent to change `task` and render again.
 */
export const SubTaskFields = ({ task, onName, onOwner }: FieldsProps): ReactNode => (
  <>
    <TaskNameRow title="任务名" hint="输入任务名" name={task.taskName} onChanged={onName} />
    <OrderHeadRow
      title="负责人"
      content={task.ownerName}
      contentHint="选择负责人"
      bottomLine={false}
      onClick={onOwner}
    />
  </>
);

/** Adds a part to a running full check. */
export class AddSubTaskDialog extends BaseComponent {
  private readonly task = newTask();

  /**
   * Resolves with the task once it is confirmed, and with undefined on cancel, where `pop` passes
   * no value.
   */
  static show(): Promise<StockCheckTaskInfo | undefined> {
    return showDialog<StockCheckTaskInfo>(<AddSubTaskDialog />);
  }

  override render(): ReactNode {
    const { task } = this;
    const rename = (name: string) => {
      task.taskName = name;
      this.requestRender();
    };
    // Until name and owner are both set, the button gets a grey style and no `onClick`, so an
    // incomplete task can't be returned through it.
    const confirm =
      task.taskName && task.ownerId
        ? { onClick: () => KIVNavigator.pop(task) }
        : { textStyle: TextStyles.t18MM.copyWith({ color: Colors.T2 }) };
    return Object.assign(new DialogBuilder(), {
      title: "新增子任务",
      content: (
        <SubTaskFields
          task={task}
          onName={rename}
          onOwner={() => void chooseOwner(task).then(() => this.requestRender())}
        />
      ),
      button: new DialogButtonBuilder()
        .appendButton({ text: "取消", textStyle: TextStyles.t16NT6, onClick: () => KIVNavigator.pop() })
        .appendButton({ text: "确定", ...confirm }),
    }).buildBox();
  }
}
