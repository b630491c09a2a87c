/*
 * Shows prepared rows and fetches nothing itself: the caller looks up the sheets, filters them and
 * decides what a tap does. The list draws a row by calling its holder's `createView`, which uses
 * either a drawing function from the caller or a plain settings line. Without rows, a text takes
 * the place of the list.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { DataHolder } from "@/base-ui/list/data-holder";
import { KivListView } from "@/base-ui/list/kiv-list-view";
import { BasePage } from "@/base-ui/pages/base-page";
import { ListSettingItem, ListSettingItemStyle } from "@/base-ui/settings/list-setting-item";
import { KIVEmptyView } from "@/base-ui/views/empty-view";
import { fromJsonToDate } from "@/common-base-module/json-mapper";
import { TextStyles } from "@/theme/text-styles";
import type { ReceiptRow } from "./receipts";

/** A row for one of several sheets, with its date and status. */
export class ReceiptHolder extends DataHolder<ReceiptRow> {
  /**
   * `title` stands in for a missing date. Without `open` the line loses its arrow and its click
   * handler, but is still listed.
   */
  constructor(
    row: ReceiptRow,
    readonly title: string,
    readonly open: (() => void) | undefined,
    readonly draw?: (row: ReceiptRow) => ReactNode,
  ) {
    super(row);
  }

  override createView(): ReactNode {
    // A given `draw` receives the row and nothing else, so `title` and `open` have no effect on
    // such a row.
    if (this.draw) return this.draw(this.data);
    // A sheet created on 5 March at 09:30 by "Dr. A" is titled "03-05 09:30 Dr. A". Without a date
    // it is the kind's title and the doctor, and with neither just the kind's title.
    const { created, statusName, statusV2Name, doctorName } = this.data;
    const { open } = this;
    return (
      <ListSettingItem
        title={[fromJsonToDate(created)?.format("MM-dd HH:mm") ?? this.title, doctorName].filter(Boolean).join(" ")}
        titleStyle={TextStyles.t16NT1}
        content={statusName || statusV2Name}
        contentStyle={{ alignItems: "flex-end" }}
        contentTextStyle={TextStyles.t14NT3}
        itemStyle={open ? ListSettingItemStyle.expandIcon : ListSettingItemStyle.normal}
        bottomLine
        onClick={open}
      />
    );
  }
}

/**
 * `permissionTips` matters only when there are no holders: it selects the text about missing
 * permission instead of the one saying that the visit has no such sheet.
 */
interface Props {
  title: string;
  dataHolders?: readonly DataHolder[];
  /** Whether there is a sheet that the employee may not see. */
  permissionTips?: boolean;
}

/** The sheets of one kind that a visit has. */
export class HomeScanRelativeTypeList extends BasePage<Props> {
  override getAppBarTitle(): string {
    return this.props.title;
  }

  override renderContent(): ReactNode {
    const { title, dataHolders = [], permissionTips } = this.props;
    if (dataHolders.length === 0)
      return <KIVEmptyView tips={permissionTips ? `您没有查看这张${title}的权限` : `这次就诊还没有${title}`} />;
    return (
      <View style={{ flex: 1 }}>
        <KivListView dataSource={dataHolders} getRowKey={String} renderRow={(holder) => holder.createView()} />
      </View>
    );
  }
}
