/*
 * Draws a searchable list of employees with a tick on each row and a bar to confirm. The page
 * keeps no choice of its own: typing, tapping and confirming become requests to the bloc, and each
 * render reads the rows and ticks from the bloc's current state. Confirming makes the bloc close
 * the page with the chosen rows.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { KivListView } from "@/base-ui/list/kiv-list-view";
import { BaseBlocNetworkPage } from "@/base-ui/pages/base-page";
import { KivChoose } from "@/base-ui/settings/radio-box";
import { BottomSheetHelper } from "@/base-ui/sheet/sheet-bars";
import { AppSearchBar } from "@/base-ui/views/app-search-bar";
import { KivEmptyItemView } from "@/base-ui/views/empty-view";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { BlocHelper } from "@/bloc/bloc-helper";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import type { EmployeeRow } from "@/user-center/staff-records";
import { SearchExecutorPageBloc } from "./search-executor-page-bloc";

export interface SearchExecutorProps {
  placeholder?: string | undefined;
  /** the employees chosen before */
  employees?: readonly Pick<EmployeeRow, "id">[] | undefined;
}

/** Lets the user choose any number of the clinic's employees. */
export class SearchExecutorPage extends BaseBlocNetworkPage<SearchExecutorPageBloc, SearchExecutorProps> {
  constructor(props: SearchExecutorProps) {
    super(props);
    // The employees chosen before are read once, here; props that change later don't reach the
    // bloc. Creating the bloc also starts the first load.
    this.bloc = new SearchExecutorPageBloc(props.employees ?? []);
  }

  override getAppBarTitle(): string {
    return "选择成员";
  }
  override getBackgroundColor(): string {
    return Colors.white;
  }
  /**
   * A reload goes through the same loader as the first load, so on success the ticks return to the
   * employees given in the props.
   */
  override reloadData(): void {
    this.bloc.requestReloadData();
  }

  override componentDidMount(): void {
    super.componentDidMount();
    // Connects the loading and error values of the bloc's state with this page, which is why
    // `renderContent` handles rows and an empty result but no loading state.
    BlocHelper.connectLoadingStatus(this.bloc, this);
  }

  override renderContent(): ReactNode {
    // `selected` can hold ids that the search has hidden from `rows`. The number on the button
    // counts them as well: with three ticks and one of them visible it reads "确定(3)".
    const { matchEmployees: rows, selected } = this.bloc.currentState;
    return (
      <View style={{ flex: 1 }}>
        <AppSearchBar
          showBackIcon={false}
          placeholder={this.props.placeholder ?? "输入姓名或姓名字母搜索"}
          onChangeText={(text) => this.bloc.requestSearch(text)}
        />
        <View style={{ ...KIVStyles.listHorizontalMargin, flex: 1 }}>
          {rows.length > 0 ? (
            <KivListView
              dataSource={rows}
              getRowKey={(index) => rows[index]!.id ?? index}
              renderRow={(row) => this.renderRow(row, selected.has(row.id))}
            />
          ) : (
            <KivEmptyItemView type="search" tips="没有找到" style={{ paddingTop: Sizes.dp64 }} />
          )}
        </View>
        {BottomSheetHelper.createBottomBar({
          text: selected.size > 0 ? `确定(${selected.size})` : "确定",
          hideWhenKeyboardShow: false,
          // Confirming without a tick is possible and returns an empty list, which differs from
          // the undefined of a closed panel.
          onClick: () => this.bloc.requestConfirm(),
        })}
      </View>
    );
  }

  /**
   * The tick is passed in and not looked up, so the row merely shows it. The whole row reacts to a
   * tap, which toggles the employee in the bloc.
   */
  private renderRow(row: EmployeeRow, isTicked: boolean): ReactNode {
    return (
      <KivView
        style={{ ...KIVStyles.rowAlignCenter, ...KIVStyles.bottomLine, minHeight: Sizes.listItemHeight }}
        continuousClick
        onClick={() => this.bloc.requestSelectItem(row)}
      >
        <KivText style={[TextStyles.t16NT1, { flex: 1 }]} numberOfLines={1}>
          {row.name}
        </KivText>
        <KivChoose selected={isTicked} size={Math.round(Sizes.dp20)} />
      </KivView>
    );
  }
}
