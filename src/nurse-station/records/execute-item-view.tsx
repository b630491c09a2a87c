/*
 * Shows the history of a sheet: a card for each execution and one for the sheet's creation. An
 * execution card combines the record with the ordered lines to list what was done, then adds who,
 * where, home care, remarks and effects. Optional details are turned into empty or undefined text,
 * which `RecordText` drops. An undone execution stays in the list, but greyed and marked. The
 * creation card names the owner with department, or the creator if that is empty.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { SheetCard } from "@/base-ui/panel/sheet-card";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { StatusTag } from "@/base-ui/views/status-mark";
import type { ChargeFormItem } from "@/charge/data/charge-form-item";
import { TimeUtils } from "@/common-base-module/time-utils";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import type { ExecuteRecordItem, GetExecuteRecordRsp } from "../data/execute-records";
import { ExecuteRecordItemStatus, NeedHomeCareStatus } from "../data/nurse-codes";
import { EffectGroupView, RecordText } from "./effect-group-view";
import { executedLines, executorsText } from "./executed-items";

const isCanceled = ({ status }: ExecuteRecordItem): boolean => status === ExecuteRecordItemStatus.canceled;

/**
 * Both conditions are needed: a canceled record can't be undone again, whatever `canModify` says,
 * and a missing `canModify` counts as no.
 */
export const canUndo = (record: ExecuteRecordItem): boolean => !!record.canModify && !isCanceled(record);

function undoneText({ canceledEmployeeName = "", lastModifiedDate }: ExecuteRecordItem): string {
  // The day of undoing is read from the last modification, so this text makes sense only for
  // canceled records.
  const day = TimeUtils.formatDatetimeAsRecent(lastModifiedDate, { year: false, time: false });
  return `${canceledEmployeeName}：在${day}撤销了此次执行`;
}

function homeCareText({ homeCareAddress = "", homeCareStartTime, homeCareEndTime }: ExecuteRecordItem): string {
  // A missing time becomes an empty list, which `flatMap` removes. With only a start the text is
  // 05-01 09:00, with both it is 05-01 09:00 至 05-01 10:00.
  const times = [homeCareStartTime, homeCareEndTime].flatMap((time) => time?.format("MM-dd HH:mm") ?? []);
  // The comma appears only between an address and a time. If everything is missing the result is
  // empty and the row for home care vanishes.
  return [homeCareAddress, times.join(" 至 ")].filter(Boolean).join("，");
}

interface ItemProps {
  executeRecordItem: ExecuteRecordItem;
  /** the sheet's lines */
  ordered: readonly ChargeFormItem[];
  /**
   * If false, the clinic is passed on as undefined and its row disappears.
   */
  showClinic: boolean;
  /** missing if the record can't be changed */
  actions?: { onModify(): void; onUndo(): void } | undefined;
}

/** One execution. */
export function ExecuteItemView({ executeRecordItem: record, ordered, showClinic, actions }: ItemProps): ReactNode {
  // The default lets a record without effects go through the same loop and draw nothing.
  const { executeDate, executeClinicName, executeEffect, effects = [], needHomeCare } = record;
  const isHomeCare = needHomeCare === NeedHomeCareStatus.homeCare;
  const isUndone = isCanceled(record);
  // Used for the names and the counts, so both turn grey together once the execution is undone.
  const nameStyle = isUndone ? TextStyles.t16NT1.copyWith({ color: Colors.T3 }) : TextStyles.t16NT1;
  // The two buttons depend on `actions` alone and not on `isUndone`. A caller must therefore leave
  // `actions` out for an undone record; `canUndo` gives the condition. Effects without an id fall
  // back to their index as key.
  return (
    <SheetCard
      title={TimeUtils.formatDatetimeAsRecent(executeDate)}
      tools={isUndone && <StatusTag text="已撤销" color={Colors.T3} />}
    >
      <View style={{ paddingVertical: Sizes.dp8 }}>
        {executedLines(record, ordered).map(({ id, name, usage, count }) => (
          <View key={id} style={{ ...KIVStyles.rowAlignCenter, gap: Sizes.dp12, minHeight: Sizes.dp32 }}>
            <KivText style={[nameStyle, { flex: 1 }]}>{name}</KivText>
            {!!usage && <KivText style={TextStyles.t14NT2}>{usage}</KivText>}
            <KivText style={nameStyle}>{count}</KivText>
          </View>
        ))}
        <RecordText title="执行人" content={executorsText(record)} />
        <RecordText title="执行门店" content={showClinic ? executeClinicName : undefined} />
        <RecordText title="上门" content={isHomeCare ? homeCareText(record) : undefined} />
        <RecordText title="备注" content={executeEffect} />
        {effects.map((group, index) => (
          <EffectGroupView key={group.id ?? index} group={group} showTopLine showBottomLine={false} />
        ))}
        {isUndone && <KivText style={[TextStyles.t14NT3, { marginTop: Sizes.dp4 }]}>{undoneText(record)}</KivText>}
      </View>
      {actions && (
        <View style={{ ...KIVStyles.topLine, flexDirection: "row" }}>
          <KivView style={{ ...KIVStyles.centerChild, flex: 1, height: Sizes.dp44 }} onClick={actions.onUndo}>
            <KivText style={TextStyles.t16NR2}>撤销执行</KivText>
          </KivView>
          <KivView style={{ ...KIVStyles.centerChild, flex: 1, height: Sizes.dp44 }} onClick={actions.onModify}>
            <KivText style={TextStyles.t16NM}>修改记录</KivText>
          </KivView>
        </View>
      )}
    </SheetCard>
  );
}

/** Who has created the sheet, where and when. */
export const CreationView = ({ detail }: { detail: GetExecuteRecordRsp }): ReactNode => (
  <SheetCard title="开单">
    <View style={{ paddingVertical: Sizes.dp8 }}>
      <RecordText title="开单人" content={detail.defaultOwnerAndDepartmentName || detail.chargeSheetCreatedByName} />
      <RecordText title="开单门店" content={detail.chargeSheetCreateClinicName} />
      <RecordText title="开单时间" content={detail.chargeSheetCreated?.format("yyyy-MM-dd HH:mm")} />
    </View>
  </SheetCard>
);
