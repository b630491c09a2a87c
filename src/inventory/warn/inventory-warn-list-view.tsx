/*
 * Loads the goods with one kind of warning in pages and draws each as a row with the first offer
 * of the mall. The owner narrows the list through `changeFilter` and `resetFilter`, which store
 * the ids of types in `typeId` and start the list again. The list gets its pages from `query`,
 * which reads `typeId` and also passes the total to the owner through `onTotal`.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { BaseComponent } from "@/base-ui/base-component";
import { PagedListView } from "@/base-ui/list/paged-list-view";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { RightArrowView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import type { Filters } from "@/base-ui/widgets/filter/filters";
import { type ListPage, PagedList } from "@/bloc/paged-list";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { jumpToMiniProgramMall } from "@/views/home/mall";
import { InventoryWarnAgent, type InventoryWarnTabType, type MallInventoryWarnGoods } from "./inventory-warn-agent";

interface Props {
  warnType: InventoryWarnTabType;
  onTotal: (total: number) => void;
}

const renderRow = ({ name = "", manufacturer, skuList }: MallInventoryWarnGoods): ReactNode => {
  // The offers are sorted with the best first, so the row needs just the first one. A missing or
  // empty list gives undefined.
  const offer = skuList?.[0];
  // The id decides whether the goods can be bought: without it the row has no click handler and no
  // arrow, and `offerText` says that there is no supply.
  const id = offer?.id;
  return (
    <KivView
      airTestKey={name}
      style={{
        ...KIVStyles.bottomLine,
        ...KIVStyles.rowAlignCenter,
        gap: Sizes.dp12,
        minHeight: Sizes.dp60,
        marginLeft: Sizes.listHorizontalMargin,
        paddingRight: Sizes.listHorizontalMargin,
        paddingVertical: Sizes.dp8,
      }}
      onClick={id ? () => jumpToMiniProgramMall(id) : undefined}
    >
      <View style={{ flex: 1 }}>
        <KivText style={TextStyles.t16NT1} numberOfLines={2}>
          {name}
        </KivText>
        {!!manufacturer && <KivText style={TextStyles.t14NT3}>{manufacturer}</KivText>}
      </View>
      <View style={{ alignItems: "flex-end", maxWidth: "50%" }}>
        <KivText style={id ? TextStyles.t14NM : TextStyles.t14NT3}>{offerText(offer)}</KivText>
        {!!offer?.discountText && (
          <KivText style={TextStyles.t12NR2} numberOfLines={1}>
            {offer.discountText}
          </KivText>
        )}
      </View>
      {!!id && <RightArrowView />}
    </KivView>
  );
};

/**
 * The default `{}` covers goods without an offer. An offer with an id but no price still invites
 * the user to the mall, while a price of 0 is shown as a price. A unit such as "盒" adds "/盒" to
 * the price.
 */
function offerText({ id, price, unit }: { id?: string; price?: number; unit?: string } = {}): string {
  if (!id) return "商城暂无供货";
  if (price === undefined) return "去采购";
  return `商城价 ${KIVUtils.formatPriceWithRMB(price, false)}${unit ? `/${unit}` : ""}`;
}

/** The goods with one kind of warning, with offers to buy them. */
export class InventoryWarnListView extends BaseComponent<Props> {
  /**
   * Ids separated by commas, or "" for no filter. `query` reads it anew for each page.
   */
  private typeId = "";
  private readonly list = new PagedList<MallInventoryWarnGoods>(
    (offset, limit) => this.query(offset, limit),
    () => this.requestRender(),
  );

  override componentDidMount(): void {
    super.componentDidMount();
    this.list.follow().addToDisposableBag(this);
    void this.list.reload();
  }

  /** `filter`: a selection of `goodsTypeFilter` */
  changeFilter(filter: Filters): void {
    // An option can stand for several types, so the lists are flattened: options with [a] and [b,
    // c] give "a,b,c". An option without `info` adds nothing, so "全部" alone gives "".
    this.typeId = filter
      .getCurrentItems()
      .flatMap(({ info }) => info ?? [])
      .join(",");
    void this.list.restart();
  }

  resetFilter(): void {
    // Without a filter the loaded rows are already the right ones, so changing tabs causes no
    // needless request.
    if (!this.typeId) return;
    this.typeId = "";
    void this.list.restart();
  }

  private async query(offset: number, limit: number): Promise<ListPage<MallInventoryWarnGoods>> {
    const { warnType, onTotal } = this.props;
    // Kept from before the request, because the filter can change while the reply is on its way.
    const { typeId } = this;
    const reply = await InventoryWarnAgent.queryRecommendMallGoodsWarnByWarnType(warnType, { typeId, offset, limit });
    const { rows = [], total } = reply ?? {};
    // A late reply for a former filter must not replace the total of the current one. A total of 0
    // is reported too, but a missing total leaves the owner's number as it was.
    if (total !== undefined && typeId === this.typeId) onTotal(total);
    return { rows, totalCount: total };
  }

  override render(): ReactNode {
    return (
      <PagedListView
        list={this.list}
        // after an error nothing is shown, because an incomplete list would look complete
        rows={this.list.error === undefined ? this.list.rows : []}
        renderRow={renderRow}
        keyOf={({ goodsId }) => goodsId!}
        emptyText="暂无预警记录"
      />
    );
  }
}
