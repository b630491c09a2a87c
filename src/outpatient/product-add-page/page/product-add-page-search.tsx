import type { ReactNode } from "react";
import { BaseBlocPage } from "@/base-ui/pages/base-page";
import { showBottomPanel } from "@/base-ui/sheet/bottom-panel";
import { PinyinSearchBar } from "@/base-ui/widgets/medicine/pinyin-search-bar";
import type { GoodsInfo } from "@/data/goods/goods-info";
import type { MedicineUsageInput } from "@/outpatient/data/medicine/medicine-usage-params";
import { Colors } from "@/theme/colors";
import type { ProductEditorOptions } from "../../invoice/bloc/sheet-pages";
import { refusesAntibiotic } from "../../prescription-editor/bloc/antibiotic-rights";
import { ProductAddPageBloc } from "../bloc/product-add-page-bloc";
import { acrossAllTypes } from "../bloc/product-categories";
import { ProductCatalogue } from "./product-catalogue";

interface Props extends ProductEditorOptions {
  /** the first text to search for */
  keyword?: string | undefined;
}

/** Lets the doctor choose one product of the catalogue for the opener's list. */
export class ProductAddPageSearch extends BaseBlocPage<ProductAddPageBloc, Props> {
  /** Answers the list with that product; nothing when none is chosen. */
  static show(options: Props): Promise<MedicineUsageInput | undefined> {
    return showBottomPanel(<ProductAddPageSearch {...options} />);
  }

  constructor(props: Props) {
    super(props);
    this.bloc = new ProductAddPageBloc(acrossAllTypes(props));
    if (props.keyword) this.bloc.requestSearchGoods(props.keyword);
  }

  override pageName(): string {
    return "诊疗项目搜索";
  }
  override getShowStatusBar(): boolean {
    return false;
  }
  override getBackgroundColor(): string {
    return Colors.white;
  }

  override getAppBar(): ReactNode {
    return (
      <PinyinSearchBar
        placeholder="请输入项目拼音码"
        onChangeText={(text) => this.bloc.requestSearchGoods(text.trim())}
        defaultValue={this.props.keyword}
      />
    );
  }

  private readonly choose = (goods: GoodsInfo): void => {
    // the page stays open, so that the doctor can look for something else
    if (refusesAntibiotic(goods, this.props.allowAntibiotic)) return;
    this.bloc.requestAddSelectList(goods);
    this.bloc.requestBackPage();
  };

  override renderContent(): ReactNode {
    if (this.bloc.currentState.medicineType === undefined) return null;
    return <ProductCatalogue bloc={this.bloc} onChoose={this.choose} />;
  }
}
