/*
 * Lets the user look up a generic name, trade name or manufacturer and returns a
 * `CreateGoodsHitItem` to the caller of `show`. Tapping a hit returns that hit, and the button
 * "完成" wraps the typed text in an item of the same type, so the caller can treat both alike.
 * Searching and showing the results are inherited.
 */
import type { ReactNode } from "react";
import { AppBarButton } from "@/base-ui/buttons/app-bar-button";
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { ListSettingItem } from "@/base-ui/settings/list-setting-item";
import { actionEvent, BlocEvent } from "@/bloc/bloc";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { CreateGoodsClientType } from "../data/inventory-goods-bean";
import {
  CreateGoodsHitItem,
  type CreateGoodsSearchOptions,
  MedicineBaseInfoAgent,
} from "../data/medicine-base-info-agent";
import { LookupBloc } from "./lookup-bloc";
import { LookupPage } from "./lookup-page";

class _EventFinishSearch extends BlocEvent {}

export class MedicineCreateSearchNameBloc extends LookupBloc<CreateGoodsHitItem> {
  constructor(private readonly options: CreateGoodsSearchOptions) {
    super(options.key_word);
  }

  protected async search(key_word: string | undefined): Promise<CreateGoodsHitItem[]> {
    // `key_word` comes after the spread so that the current text replaces the one the page was
    // opened with. An answer without hits gives an empty list.
    return (await MedicineBaseInfoAgent.getCreateGoodsList({ ...this.options, key_word }))?.hits ?? [];
  }

  /** Uses the typed text instead of a result. */
  requestFinishSearch(): Promise<void> {
    return this.dispatch(new _EventFinishSearch());
  }

  @actionEvent(_EventFinishSearch)
  protected _mapEventFinishSearch(): void {
    // The text goes into `medicine_cadn` whatever the client is, so a typed manufacturer is found
    // there as well. Edited text has been trimmed before, so "新厂 " arrives as "新厂"; without any
    // text the name is empty.
    const fields = { medicine_cadn: [this.innerState.keyword ?? ""] };
    closePageOf(this, JsonMapper.deserialize(CreateGoodsHitItem, { fields }));
  }
}

const placeholders = {
  [CreateGoodsClientType.cadn]: "输入通用名",
  [CreateGoodsClientType.tradename]: "输入商品名",
  [CreateGoodsClientType.manufacturer]: "输入厂家名称",
};

/** Searches for a medicine's name. The user can choose a known one or use his own. */
export class MedicineCreateSearchName extends LookupPage<
  CreateGoodsHitItem,
  MedicineCreateSearchNameBloc,
  CreateGoodsSearchOptions
> {
  /**
   * The first search starts as soon as the page is constructed, because the bloc's constructor
   * requests it.
   */
  override bloc = new MedicineCreateSearchNameBloc(this.props);
  protected readonly emptyText = "商品库中没有找到，点击“完成”使用输入的名称";

  /**
   * The result can be undefined, so callers must handle a page that returns no item.
   */
  static show(options: CreateGoodsSearchOptions): Promise<CreateGoodsHitItem | undefined> {
    return KIVNavigator.navigateToPage<CreateGoodsHitItem>(<MedicineCreateSearchName {...options} />);
  }

  override pageName(): string {
    return "搜索商品库";
  }

  override getAppBar(): ReactNode {
    const finish = <AppBarButton text="完成" onClick={() => void this.bloc.requestFinishSearch()} />;
    return this.renderSearchBar(placeholders[this.props.client], this.props.key_word, finish);
  }

  /**
   * The whole hit is returned, not just its text, so the caller also gets its other members. The
   * text serves as the key as well.
   */
  protected renderHit(hit: CreateGoodsHitItem): ReactNode {
    const text = hit.displayText;
    return <ListSettingItem key={text} content={text} bottomLine onClick={() => KIVNavigator.pop(hit)} />;
  }
}
