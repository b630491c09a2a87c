/*
 * Draws the search for templates in a bottom panel. What is shown follows from the bloc's state:
 * the categories at first, then the content of an open folder, or the results for a keyword. Taps
 * and typing become requests to the bloc, whose new state is drawn again. A folder is opened by
 * handing over its whole path, so going deeper, going up and jumping back all use the same
 * request. Tapping a template has the bloc load and preview it.
 */
import { View, WillPopListener } from "@host";
import type { ReactNode } from "react";
import { BaseBlocComponent } from "@/base-ui/base-component";
import { KivListView } from "@/base-ui/list/kiv-list-view";
import { KIVNetworkErrorView } from "@/base-ui/pages/network-view";
import { ListSettingItem, ListSettingItemStyle } from "@/base-ui/settings/list-setting-item";
import { showBottomPanel } from "@/base-ui/sheet/bottom-panel";
import { BottomSheetHelper } from "@/base-ui/sheet/sheet-bars";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { KivEmptyItemView } from "@/base-ui/views/empty-view";
import { KivView } from "@/base-ui/views/kiv-view";
import { LoadingView } from "@/base-ui/views/loading-view";
import { SearchBarWithButton } from "@/base-ui/widgets/search/search-bar-with-button";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { userCenter } from "@/user-center/user-center";
import {
  OutpatientTemplateType,
  PrescriptionTemplateCategory,
  type PrescriptionTemplateInfo,
} from "../data/prescription/prescription-templates";
import type { TemplateSearchOptions } from "../invoice/bloc/sheet-pages";
import { PathBar } from "./path-bar";
import type { TemplateEntry } from "./template-catalogue";
import { OutpatientPrescriptionTemplateSearchPageBloc, type State } from "./template-search-page-bloc";

/** The owners of templates. */
function categories(): { id: PrescriptionTemplateCategory; title: string }[] {
  // Read anew at each call, because the titles and the chain entry depend on the current clinic. A
  // normal clinic gets three entries, other places four.
  const { personal, clinic, chain, system } = PrescriptionTemplateCategory;
  return [
    { id: personal, title: "我的模板" },
    { id: clinic, title: userCenter.clinic?.isNormalHospital ? "医院模板" : "诊所模板" },
    ...(userCenter.clinic?.isNormalClinic ? [] : [{ id: chain, title: "连锁模板" }]),
    { id: system, title: "公共模板" },
  ];
}

/** Lets the doctor find a template by folder or name, and then choose what to use. */
export class OutpatientPrescriptionTemplateSearchDialog extends BaseBlocComponent<
  OutpatientPrescriptionTemplateSearchPageBloc,
  TemplateSearchOptions
> {
  /** Answers the chosen forms; nothing when the dialog is closed. */
  static show(options: TemplateSearchOptions): Promise<PrescriptionTemplateInfo | undefined> {
    return showBottomPanel(<OutpatientPrescriptionTemplateSearchDialog {...options} />);
  }

  constructor(props: TemplateSearchOptions) {
    super(props);
    // The bloc gets the options once, here. It picks its catalogue by the template type and later
    // passes the options on to the preview.
    this.bloc = new OutpatientPrescriptionTemplateSearchPageBloc(props);
  }

  /** Goes up one folder. */
  private readonly _onBackToBeforePage = (): void => {
    // From the path [A, B] this leads to [A], and from [A] to the top of the category. With an
    // empty path the category is dropped too, which shows the categories again.
    const { category, path } = this.bloc.currentState;
    this.bloc.requestOpenFolder(path.length > 0 ? category : undefined, path.slice(0, -1));
  };

  override renderContent(): ReactNode {
    const { bloc } = this;
    const state = bloc.currentState;
    const isPrescription = this.props.templateType === OutpatientTemplateType.prescription;
    // The listener for going back exists only while a category is open. At the categories and in
    // search results there is no folder to go up from, so this dialog does not step in.
    return (
      <View style={{ flex: 1, backgroundColor: Colors.white }}>
        {state.category !== undefined && <WillPopListener onWillPop={this._onBackToBeforePage} />}
        {BottomSheetHelper.createTitleBar(isPrescription ? "处方模板" : "诊疗模板")}
        <SearchBarWithButton
          placeholder="请输入模版名称"
          value={state.keyword}
          onChange={(text) => bloc.requestSearchText(text)}
        />
        {state.category !== undefined && this._renderFolderTree(state)}
        {state.keyword || state.category !== undefined ? this.renderTemplates(state) : this.renderCategories()}
      </View>
    );
  }

  private renderCategories(): ReactNode {
    return (
      <View style={KIVStyles.topLine}>
        {categories().map(({ id, title }) => (
          <FolderRow key={id} name={title} onClick={() => this.bloc.requestOpenFolder(id)} />
        ))}
      </View>
    );
  }

  /**
   * The bar has two names before the folders: the one for everything, and the category. So depth 0
   * shows the categories, depth 1 opens the category with an empty path, and depth 2 keeps
   * path.slice(0, 1), the first folder.
   */
  private _renderFolderTree({ category, path }: State): ReactNode {
    const title = categories().find(({ id }) => id === category)?.title;
    const open = (depth: number) => {
      if (depth === 0) this.bloc.requestOpenFolder();
      else this.bloc.requestOpenFolder(category, path.slice(0, depth - 1));
    };
    return <PathBar names={["全部", title, ...path.map(({ name }) => name)]} onClick={open} />;
  }

  /**
   * The order of the checks matters. Rows come first, so they stay visible while a further page is
   * loading or after it has failed. The spinner, the error and the empty view are thus left for a
   * list without rows.
   */
  private renderTemplates({ searchTemplates, loading, loadError, hasMore, keyword }: State): ReactNode {
    const { bloc } = this;
    if (searchTemplates.length > 0)
      return (
        <KivListView
          style={keyword ? KIVStyles.topLine : {}}
          dataSource={searchTemplates}
          loading={loading}
          showScrollIndicator={false}
          getRowKey={(index) => searchTemplates[index]!.id ?? index}
          renderRow={(entry) => this.renderEntry(entry)}
          onEndReached={hasMore ? () => bloc.requestLoadMore() : undefined}
          onRefresh={() => bloc.requestReloadData()}
        />
      );
    // Must come before the empty view. A new search empties the list first, and would otherwise
    // claim that nothing was found while it is still running.
    if (loading)
      return (
        <View style={{ ...KIVStyles.centerChild, flex: 1 }}>
          <LoadingView size={Sizes.dp24} color={Colors.mainColor} />
        </View>
      );
    // The whole area can be tapped to load again. Loading again clears the error, so the spinner
    // takes its place.
    if (loadError !== undefined)
      return (
        <KivView style={{ flex: 1 }} onClick={() => bloc.requestReloadData()}>
          <KIVNetworkErrorView error={loadError} canRefresh />
        </KivView>
      );
    // Reached when loading has ended without rows and without an error. The text tells an
    // unsuccessful search from an empty folder.
    return (
      <KivEmptyItemView type="search" tips={keyword ? "暂无模板" : "暂无目录"} style={{ paddingTop: pxToDp(93) }} />
    );
  }

  /**
   * A folder is opened by adding it to the current path: in [A], a tap on B asks for [A, B].
   * Anything not marked with isFolder 1 is taken as a template, also when the mark is missing.
   */
  private renderEntry(entry: TemplateEntry): ReactNode {
    const { bloc } = this;
    const { category, path } = bloc.currentState;
    if (entry.isFolder !== 1)
      return <TemplateItemView name={entry.name} onClick={() => bloc.requestPreviewTemplate(entry)} />;
    return <FolderRow name={entry.name} onClick={() => bloc.requestOpenFolder(category, [...path, entry])} />;
  }
}

interface RowProps {
  name: string | undefined;
  onClick: () => void;
}

const FolderRow = ({ name, onClick }: RowProps): ReactNode => (
  <ListSettingItem
    title={name}
    titleStyle={TextStyles.t16NT1}
    bottomLine
    itemStyle={ListSettingItemStyle.expandIcon}
    onClick={onClick}
  />
);

const TemplateItemView = ({ name, onClick }: RowProps): ReactNode => (
  <ListSettingItem title={name} titleStyle={TextStyles.t16NT1} bottomLine onClick={onClick} />
);
