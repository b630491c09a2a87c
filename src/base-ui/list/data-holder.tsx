import { View } from "@host";
import type { ReactNode } from "react";
import type { Bloc } from "@/bloc/bloc";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { KivText } from "../views/kiv-text";
import { LoadingWithTextView } from "./loading-row";

/**
 * A row of a list: its record and how to draw it. Titles and the loading row at the end are rows too, so that a BLoC
 * holds everything its list shows in one array.
 */
export class DataHolder<T = any> {
  constructor(
    public data: T,
    /** set for rows whose actions are sent to the list's BLoC */
    readonly bloc?: Bloc<any>,
  ) {}

  createView(): ReactNode {
    return <View />;
  }
}

export class GroupTitleHolder extends DataHolder {
  readonly title: string;
  readonly topLine: boolean;

  constructor({ title, topLine = false, data }: { title: string; topLine?: boolean; data?: unknown }) {
    super(data);
    this.title = title;
    this.topLine = topLine;
  }

  override createView(): ReactNode {
    return (
      <View
        style={{
          ...KIVStyles.rowAlignCenter,
          ...(this.topLine && KIVStyles.topLine),
          paddingLeft: Sizes.listHorizontalMargin,
          paddingTop: Sizes.dp14,
          backgroundColor: Colors.white,
        }}
      >
        <KivText style={TextStyles.t14NT6}>{this.title}</KivText>
      </View>
    );
  }
}

export class LoadingHolder extends DataHolder {
  readonly title: string | undefined;
  readonly showLoading: boolean;

  constructor({ title, showLoading = true, data }: { title?: string; showLoading?: boolean; data?: unknown } = {}) {
    super(data);
    this.title = title;
    this.showLoading = showLoading;
  }

  override createView(): ReactNode {
    return <LoadingWithTextView text={this.title} showLoading={this.showLoading} />;
  }
}

export class DataHolderHelper {
  static buildDataHolderList<T>(
    groupTitle: string | undefined,
    records: readonly T[],
    createHolder: (record: T) => DataHolder,
    topLine = false,
  ): DataHolder[] {
    const rows = records.map((record) => createHolder(record));
    return groupTitle ? [new GroupTitleHolder({ title: groupTitle, topLine }), ...rows] : rows;
  }

  /** Removes titles that have no rows below them. */
  static adjustDataHolderList(holders: DataHolder[]): void {
    for (let index = holders.length - 1; index >= 0; index--) {
      const next = holders[index + 1];
      if (holders[index] instanceof GroupTitleHolder && (!next || next instanceof GroupTitleHolder))
        holders.splice(index, 1);
    }
  }
}
