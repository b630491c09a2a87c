/*
 * Lets the user pick a kind of goods, shows the form for a new one and reports back whether it was
 * saved. The static `show` turns the chosen row into a kind, which reaches the bloc through the
 * props. From then on the bloc owns the form's state; the back and finish buttons pass their taps
 * on to it, and it closes the page itself after saving.
 */
import type { ReactNode } from "react";
import { AppBarButton } from "@/base-ui/buttons/app-bar-button";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BaseBlocPage } from "@/base-ui/pages/base-page";
import { CreateDirectoryTypeEnum } from "../data/inventory-goods-bean";
import { chooseOption } from "../form/archive-choices";
import { InventoryGoodsMedicineCreateView } from "./inventory-goods-medicine-create-view";
import { InventoryInMedicineCreateViewBloc } from "./inventory-in-medicine-create-view-bloc";

const kinds = [
  { kind: CreateDirectoryTypeEnum.CreateMedicine, title: "新建药品", examples: "西药、中成药、中药饮片、中药颗粒" },
  {
    kind: CreateDirectoryTypeEnum.CreateSupplies,
    title: "新建物资",
    examples: "医疗器械、后勤材料、固定资产、消毒用品",
  },
  { kind: CreateDirectoryTypeEnum.CreateGoods, title: "新建商品", examples: "自制成品、保健药品、保健食品、其他商品" },
];

interface Props {
  createDirectoryType: CreateDirectoryTypeEnum;
}

/** Adds a goods to the catalogue. */
export class InventoryGoodsCreatePage extends BaseBlocPage<InventoryInMedicineCreateViewBloc, Props> {
  override bloc = new InventoryInMedicineCreateViewBloc(this.props);

  /** Asks for the kind of goods and opens the page. Returns true if a goods was created. */
  static async show(): Promise<boolean | undefined> {
    const titles = kinds.map(({ title }) => title);
    // -1 marks no row as current. The index counts the rows of `kinds`, so titles and examples
    // must keep its order: 1 means supplies.
    const index = await chooseOption(titles, -1, {
      title: "新建档案",
      optionDescs: kinds.map(({ examples }) => examples),
    });
    if (index === undefined) return undefined;
    return KIVNavigator.navigateToPage<boolean>(<InventoryGoodsCreatePage createDirectoryType={kinds[index]!.kind} />);
  }

  override getAppBarTitle(): string | undefined {
    return kinds.find(({ kind }) => kind === this.props.createDirectoryType)?.title;
  }
  override onBackClick(): void {
    // The bloc knows what was changed, so it decides whether leaving needs a question.
    void this.bloc.requestLeave();
  }
  override getRightAppBarIcons(): ReactNode[] {
    return [<AppBarButton key="finish" text="完成" onClick={() => void this.bloc.requestFinishCreate()} />];
  }

  override renderContent(): ReactNode {
    return <InventoryGoodsMedicineCreateView bloc={this.bloc} />;
  }
}
