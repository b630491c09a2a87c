/*
 * Loads the tree of template folders and lets the user walk down it until one is confirmed. The
 * open path is the only selection there is: its last folder is the chosen one, its names fill the
 * path bar, and that folder's children fill the list. Loading sets the tree and the path together
 * and reports its outcome as a content status; afterwards each tap replaces the path and draws
 * again.
 */
import type { ReactNode } from "react";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BaseNetworkPage } from "@/base-ui/pages/base-page";
import { ListSettingItem, ListSettingItemStyle } from "@/base-ui/settings/list-setting-item";
import { ToolBar, ToolBarButtonStyle1 } from "@/base-ui/tool-bar/tool-bar";
import { KIVEmptyView } from "@/base-ui/views/empty-view";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { KIVNetworkPageContentStatus } from "@/bloc/content-status";
import type {
  OutpatientTemplateType,
  PrescriptionTemplateCategory,
  PrescriptionTemplatesFolderTreeItem,
} from "@/outpatient/data/prescription/prescription-templates";
import { HospitalCatalogueAgent } from "@/outpatient/data/reference/hospital-catalogue-agent";
import { Colors } from "@/theme/colors";
import { TextStyles } from "@/theme/text-styles";
import { userCenter } from "@/user-center/user-center";
import { OutpatientAgent } from "../../data/outpatient-agent";
import { PathBar } from "../../prescription-template/path-bar";
import { _filterFolders, pathTo } from "./template-folders";

interface Props {
  category: PrescriptionTemplateCategory;
  type: OutpatientTemplateType;
  /** the folder chosen before */
  initFolder?: PrescriptionTemplatesFolderTreeItem | undefined;
}

/** Chooses a folder of the template catalogue. */
export class CategorySelectPanel extends BaseNetworkPage<Props> {
  /** Answers nothing when the page is left without confirming. */
  static show(props: Props): Promise<PrescriptionTemplatesFolderTreeItem | undefined> {
    return KIVNavigator.navigateToPage(<CategorySelectPanel {...props} />);
  }

  /**
   * The top level of the loaded tree; deeper levels are reached through the children of these
   * folders.
   */
  private folderList: PrescriptionTemplatesFolderTreeItem[] = [];
  /** the opened folders, from the top down; the last one is the chosen one */
  private allSelectList: PrescriptionTemplatesFolderTreeItem[] = [];

  override componentDidMount(): void {
    super.componentDidMount();
    this.reloadData();
  }

  override getAppBarTitle(): string {
    return "选择目录";
  }
  override getBottomSafeAreaColor(): string {
    return Colors.white;
  }

  /**
   * Discards the promise, which is possible because load turns its failures into a content status
   * instead of rejecting.
   */
  override reloadData(): void {
    void this.load();
  }

  private async load(): Promise<void> {
    const { loading, error, empty, none } = KIVNetworkPageContentStatus;
    const { category, type, initFolder } = this.props;
    this.setContentStatus(loading);
    try {
      // Decides both which service is asked and how the tree is filtered, so the two uses have to
      // agree. Without a clinic it is false.
      const isHospital = !!userCenter.clinic?.isNormalHospital;
      const tree = isHospital
        ? await HospitalCatalogueAgent.templatesFolderTree({ type, category })
        : await OutpatientAgent.templatesFolderTree(type, category);
      this.folderList = _filterFolders(tree?.children, isHospital);
      // Has to follow the filtering, since the path is looked up among the folders that are left.
      // Each reload starts again from initFolder, so folders opened by hand in the meantime are
      // forgotten.
      this.allSelectList = pathTo(this.folderList, initFolder?.id);
      this.isEmptyContent = false;
      this.setContentStatus(this.folderList.length > 0 ? none : empty);
    } catch (cause) {
      // Catches failures in filtering and in finding the path as well as in the request, and hands
      // the cause on with the status.
      this.setContentStatus(error, cause);
    }
  }

  override emptyContent(): ReactNode {
    return <KIVEmptyView tips="还没有目录" />;
  }

  /**
   * The button gets this handler only when a folder is selected, so confirming at the top level is
   * impossible and an answer of undefined keeps its meaning of leaving the page.
   */
  private readonly _submitFolder = (): void => KIVNavigator.pop(this.allSelectList.at(-1));

  /**
   * The path is a plain field, so React doesn't notice the change and drawing has to be requested.
   * Callers pass a new array instead of altering the present one.
   */
  private openFolders(path: PrescriptionTemplatesFolderTreeItem[]): void {
    this.allSelectList = path;
    this.requestRender();
  }

  override renderContent(): ReactNode {
    const path = this.allSelectList;
    const selected = path.at(-1);
    // Every folder must carry a children array, even an empty one, because the list below maps
    // over it. A folder without subfolders then shows an empty list and can still be confirmed.
    const folders = selected ? selected.children! : this.folderList;
    // The bar starts with 全部目录, so a depth equals the number of folders to keep: in A, B, C a
    // depth of 2 keeps A and B, and 0 returns to the top.
    return (
      <>
        <PathBar
          names={["全部目录", ...path.map(({ name }) => name)]}
          onClick={(depth) => this.openFolders(path.slice(0, depth))}
        />
        <KivScrollView style={{ flex: 1 }}>
          {folders.map((folder) => (
            <ListSettingItem
              key={folder.id}
              title={folder.name}
              titleStyle={TextStyles.t16NT1}
              bottomLine
              itemStyle={ListSettingItemStyle.expandIcon}
              onClick={() => this.openFolders([...path, folder])}
            />
          ))}
        </KivScrollView>
        <ToolBar>
          <ToolBarButtonStyle1
            text={selected ? `放入“${selected.name}”` : "请选择目录"}
            onClick={selected && this._submitFolder}
          />
        </ToolBar>
      </>
    );
  }
}
