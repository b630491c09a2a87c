/*
 * Loads the medicine categories for one type and shows them as two lists in a bottom panel. A tap
 * on a category only changes the second list, while a tap on a subcategory closes the panel at
 * once and returns both levels, so there is no confirm button. The loaded tree and the open
 * category are plain fields, and the content status decides whether lists, an empty page or an
 * error are shown.
 */
import type { ReactNode } from "react";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { NetworkView } from "@/base-ui/pages/network-view";
import { showBottomPanel } from "@/base-ui/sheet/bottom-panel";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { KIVNetworkPageContentStatus } from "@/bloc/content-status";
import { type MedicineCategoryItem, PharmacologicSourceTypeEnum } from "../../data/goods-options";
import { GoodsOptionsAgent } from "../../data/goods-options-agent";
import { OptionPanel } from "./option-panel";
import { TwoLevelLists } from "./two-level-lists";

/**
 * One title for each medicine type, since the same two lists stand for a different kind of
 * classification in each.
 */
const titles = {
  [PharmacologicSourceTypeEnum.medicineWestern]: "药理分类",
  [PharmacologicSourceTypeEnum.medicineChinesePatent]: "科室分类",
  [PharmacologicSourceTypeEnum.medicineChinese]: "功效分类",
};

interface Props {
  type: PharmacologicSourceTypeEnum;
  /** the goods' current subcategory */
  pharmacologicId?: string | undefined;
}

export interface PharmacologicalAction {
  sourceTypeId: string;
  sourceTypeName: string;
  subTypeId: string;
  subTypeName: string;
}

/** Lets the user choose the category and subcategory of a medicine. */
export class SelectPharmacologicalActionFormDialog extends NetworkView<Props> {
  private sourceTypes: MedicineCategoryItem[] = [];
  /**
   * Refers to an object inside `sourceTypes`, because the open row is found by identity. Both
   * fields must therefore be replaced together on a reload.
   */
  private sourceType: MedicineCategoryItem | undefined;

  static show(props: Props): Promise<PharmacologicalAction | undefined> {
    return showBottomPanel(
      <OptionPanel title={titles[props.type]}>
        <SelectPharmacologicalActionFormDialog {...props} />
      </OptionPanel>,
      { topMaskHeight: pxToDp(200) },
    );
  }

  override componentDidMount(): void {
    void this.reloadData();
  }

  override async reloadData(): Promise<void> {
    const { loading, error, empty, show_data } = KIVNetworkPageContentStatus;
    const { type, pharmacologicId } = this.props;
    this.setContentStatus(loading);
    try {
      this.sourceTypes = await GoodsOptionsAgent.getMedicineCategories(type);
      // The goods knows only its subcategory, so the category is found through its children. With
      // western-4-1, the category that has this id among its children opens.
      const current = this.sourceTypes.find(({ children }) => children?.some(({ id }) => id === pharmacologicId));
      // Without a match the first category opens. It is undefined only for an empty list, which
      // the next line turns into the empty status.
      this.sourceType = current ?? this.sourceTypes[0];
      this.setContentStatus(this.sourceType ? show_data : empty);
    } catch (loadError) {
      // A failed load ends in the error status rather than a rejected promise, so callers may
      // ignore the result.
      this.setContentStatus(error, loadError);
    }
  }

  private requestSelectSourceType(category: MedicineCategoryItem): void {
    this.sourceType = category;
    this.requestRender();
  }

  /**
   * The tapped item gives only the lower level; the upper one comes from the open category, whose
   * children are the rows on screen. Missing ids and names are returned as empty strings.
   */
  private requestSelectSubType({ id: subTypeId = "", category: subTypeName = "" }: MedicineCategoryItem): void {
    const { id: sourceTypeId = "", category: sourceTypeName = "" } = this.sourceType ?? {};
    KIVNavigator.pop({ sourceTypeId, sourceTypeName, subTypeId, subTypeName } satisfies PharmacologicalAction);
  }

  override renderContent(): ReactNode {
    return (
      <TwoLevelLists
        first={this.sourceTypes.map((item) => ({
          name: item.category,
          isOpen: item === this.sourceType,
          hasArrow: true,
          onClick: () => this.requestSelectSourceType(item),
        }))}
        second={(this.sourceType?.children ?? []).map((item) => ({
          name: item.category,
          isChosen: item.id === this.props.pharmacologicId,
          // The mark shows the goods' subcategory from the props. It needn't follow a tap, because
          // that tap closes the panel.
          onClick: () => this.requestSelectSubType(item),
        }))}
      />
    );
  }
}
