/*
 * Shows the rows of a settings page: plain, clickable, editable, with radios, with a date and with
 * a switch. The radios, the date and the switch sit in a Kept, which passes the value down and
 * takes changes back; the other rows are given fixed contents.
 */
import type { ReactNode } from "react";
import { KivSwitch } from "@/base-ui/buttons/kiv-switch";
import { ListSettingDateEditItem } from "@/base-ui/settings/list-setting-date-edit-item";
import { ListSettingEditItem } from "@/base-ui/settings/list-setting-edit-item";
import { ListSettingItem, ListSettingItemStyle } from "@/base-ui/settings/list-setting-item";
import { ListSettingRadiosItem } from "@/base-ui/settings/list-setting-radios-item";
import { Kept, PageGround } from "./sample";

/**
 * Does nothing; it is there so that the rows with an arrow have an onClick.
 */
const open = () => {};
const { expandIcon } = ListSettingItemStyle;

/**
 * new Date() runs on each render of the section, yet Kept hands it to useState, which uses only
 * the first one. A chosen date therefore survives later renders.
 */
export const RowsSection = (): ReactNode => (
  <PageGround>
    <ListSettingItem title="就诊号" content="8号" bottomLine />
    <ListSettingItem title="接诊医生" content="沈知行" itemStyle={expandIcon} onClick={open} bottomLine />
    <ListSettingItem title="联系电话" starTitle contentHint="必填" itemStyle={expandIcon} onClick={open} bottomLine />
    <ListSettingEditItem title="身份证号" starTitle content="33010619" showErrorBorder />
    <ListSettingEditItem title="备注" contentHint="选填" bottomLine />
    <Kept value="男">
      {(sex, keep) => (
        <ListSettingRadiosItem title="性别" options={["男", "女"]} check={sex} onChanged={keep} bottomLine />
      )}
    </Kept>
    <Kept value={new Date()}>
      {(date, keep) => (
        <ListSettingDateEditItem title="复诊日期" date={date} onChanged={keep} itemStyle={expandIcon} bottomLine />
      )}
    </Kept>
    <Kept value={true}>
      {(checked, keep) => (
        <ListSettingItem
          title="短信通知"
          contentStyle={{ alignItems: "flex-end" }}
          contentBuilder={() => <KivSwitch checked={checked} onChange={keep} />}
        />
      )}
    </Kept>
  </PageGround>
);
