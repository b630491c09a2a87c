/*
 * Sets what members of each level pay for one goods: a discount, a fixed price, or the discount of
 * the goods' category. Loading merges the member levels with the prices passed in, giving one
 * entry per level, and looks up the category discount for entries that follow it. Edits change
 * these entries in place and record them in a set. Saving checks every entry, then pops the page
 * with the passed list, in which the edited entries take the place of those they came from. While
 * there is a lock reason, the same entries are shown without inputs and without a save button.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { DialogIndex } from "@/base-ui/dialog/dialog-buttons";
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BaseNetworkPage } from "@/base-ui/pages/base-page";
import { ListSettingItem, ListSettingItemStyle } from "@/base-ui/settings/list-setting-item";
import { ListSettingNumberItem } from "@/base-ui/settings/list-setting-number-item";
import { showOptionsBottomSheet } from "@/base-ui/sheet/options-sheet";
import { NumberOnlyFormatter, PrecisionLimitFormatter } from "@/base-ui/text-input/formatters";
import { Toast } from "@/base-ui/toast/toast";
import { ToolBar, ToolBarButtonStyle1 } from "@/base-ui/tool-bar/tool-bar";
import { KIVEmptyView } from "@/base-ui/views/empty-view";
import { HintBar } from "@/base-ui/views/hint-bar";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { KIVNetworkPageContentStatus } from "@/bloc/content-status";
import { GoodsAgent } from "@/data/goods/goods-agent";
import { MemberPriceDiscountType } from "@/data/goods/goods-codes";
import type { GoodsInfo } from "@/data/goods/goods-info";
import type { GoodsMultiPriceView } from "@/data/goods/goods-records";
import { discounted, retailPriceOf } from "@/data/goods/member-discounts";
import { CrmAgent } from "@/patients/data/crm-agent";
import { Sizes } from "@/theme/sizes";
import { userCenter } from "@/user-center/user-center";
import { GoodsPriceUtils, priceDecimals } from "./goods-price-utils";
import {
  faultOf,
  memberEntries,
  priceForLevel,
  specialMethodList,
  takeTypedValue,
  typedValueOf,
} from "./member-prices";

const { Discount, SpecialPrice, NoDiscount } = MemberPriceDiscountType;
/**
 * Passed as the limit of the request, so that up to this many levels arrive in one reply.
 */
const allMemberTypes = 999;

interface Props {
  goodsInfo: GoodsInfo;
  memberPriceList?: GoodsMultiPriceView[] | undefined;
  /** "edit": the goods exists already */
  editType?: "edit" | undefined;
  /** Whether the chain's branches can set their own prices. */
  canSetPrice?: boolean | undefined;
  /** false while a price change is waiting to take effect */
  canAdjustPrice?: boolean | undefined;
}

/** The prices of a goods for members of each level. Returns the edited list, or undefined if the user leaves. */
export class InventorySettingMemberPricePage extends BaseNetworkPage<Props> {
  /**
   * Copies made by memberEntries, so changing them leaves the list in the props alone. Each load
   * replaces the whole array.
   */
  memberInfoList: GoodsMultiPriceView[] = [];
  /** Set after a failed check: wrong entries are marked. */
  private isWarning = false;
  /** The entries that the user has changed. */
  private readonly edited = new Set<GoodsMultiPriceView>();

  static show(props: Props): Promise<GoodsMultiPriceView[] | undefined> {
    return KIVNavigator.navigateToPage(<InventorySettingMemberPricePage {...props} />);
  }

  /**
   * The promise needs no handler, since reloadData turns a failure into the error status.
   */
  override componentDidMount(): void {
    super.componentDidMount();
    void this.reloadData();
  }

  /**
   * Loads in two steps, because the category discounts can only be asked for once the levels are
   * known. They are requested in parallel and awaited before the content appears. If the levels
   * can't be loaded, the page shows the error instead.
   */
  override async reloadData(): Promise<void> {
    this.setContentStatus(KIVNetworkPageContentStatus.loading);
    try {
      const types = await CrmAgent.getPatientMemberTypeList({ limit: allMemberTypes });
      this.memberInfoList = memberEntries(types, this.props.memberPriceList ?? []);
      const following = this.memberInfoList.filter(({ discountType }) => discountType === NoDiscount);
      await Promise.all(following.map((entry) => this.loadCategoryDiscount(entry)));
      this.setContentStatus(KIVNetworkPageContentStatus.show_data);
    } catch (error) {
      this.setContentStatus(KIVNetworkPageContentStatus.error, error);
    }
  }

  /**
   * True for a chain's head office and for a clinic outside a chain. Without a clinic it is false.
   */
  isAdmin(): boolean {
    const { clinic } = userCenter;
    return !!(clinic?.isChainAdminClinic || clinic?.isNormalClinic);
  }

  private get retailPrice(): number | undefined {
    return retailPriceOf(this.props.goodsInfo);
  }

  /** The reason why nothing can be changed; empty if everything can. */
  private get lockReason(): string {
    // Only an explicit false for canAdjustPrice locks the page; leaving it out doesn't. That lock
    // comes first and holds for the head office too. The second one applies only to a goods that
    // exists already, so a branch can still enter member prices while creating one.
    const { editType, canSetPrice, canAdjustPrice = true } = this.props;
    if (!canAdjustPrice) return "商品调价中，暂不能修改会员价";
    return editType === "edit" && !this.isAdmin() && !canSetPrice ? "不支持门店自主定价" : "";
  }

  /**
   * The entry stores a fraction, not the typed number: with a retail price of 25, "8.5" becomes a
   * discountValue of 0.85 and a packagePrice of 21.25. Adding the same entry to the set again
   * changes nothing.
   */
  onChangeDiscount(text: string | undefined, entry: GoodsMultiPriceView): void {
    takeTypedValue(entry, text, this.retailPrice);
    this.edited.add(entry);
    this.requestRender();
  }

  /**
   * The value has to be cleared because its meaning depends on the kind: 0.9 is 90 % as a
   * discount, but would be a price of 0.9 as a special price. For an entry that follows its
   * category, the discount is fetched before the render.
   */
  async _onChangeSpecialMethod(type: MemberPriceDiscountType, entry: GoodsMultiPriceView): Promise<void> {
    entry.discountType = type;
    entry.discountValue = undefined;
    this.edited.add(entry);
    if (type === NoDiscount) await this.loadCategoryDiscount(entry);
    this.requestRender();
  }

  /**
   * Asks for the discount that the goods' category gives this member level. Without a reply the
   * entry keeps the value it has.
   */
  private async loadCategoryDiscount(entry: GoodsMultiPriceView): Promise<void> {
    const { type: goodsType, subType: goodsSubType, cMSpec: goodsCMSpec, customTypeId } = this.props.goodsInfo;
    const request = { memberTypeId: entry.memberTypeId, goodsType, goodsSubType, goodsCMSpec, customTypeId };
    const reply = await GoodsAgent.calculateGoodsTypeMemberPrice(request).catchIgnore();
    // the user may have chosen another kind of price in the meantime
    if (reply && entry.discountType === NoDiscount) entry.discountValue = reply.discountValue;
  }

  /**
   * Closing the sheet without a choice yields no index, so the default makes it equal to the
   * current one and nothing happens. Choosing the current kind again does nothing either, which
   * keeps the entered value from being cleared.
   */
  private async chooseMethod(entry: GoodsMultiPriceView): Promise<void> {
    const current = specialMethodList.findIndex(({ value }) => value === entry.discountType);
    const options = specialMethodList.map(({ label }) => label);
    const [index = current] =
      (await showOptionsBottomSheet({ title: entry.memberCardName, options, initialSelectIndexes: [current] })) ?? [];
    if (index !== current) await this._onChangeSpecialMethod(specialMethodList[index]!.value, entry);
  }

  private save(): void {
    const { memberPriceList = [] } = this.props;
    // Checks all entries, not just the edited ones, and names the first faulty one in the toast.
    // From then on each faulty input shows its own message.
    const faulty = this.memberInfoList.find((entry) => faultOf(entry, this.retailPrice));
    if (faulty) {
      this.isWarning = true;
      this.requestRender();
      void Toast.show(`${faulty.memberCardName}：${faultOf(faulty, this.retailPrice)}`, { warning: true });
      return;
    }
    // all others stay as they are, such as the head office's and those that only follow their category
    const replaced = [...this.edited].map(({ memberTypeId }) => priceForLevel(memberPriceList, memberTypeId));
    // Prices are removed by identity: only the very objects that edited entries were copied from
    // go, so a second price for the same level stays in the list. A level that had no price yet
    // removes nothing and is simply added.
    KIVNavigator.pop([...memberPriceList.filter((price) => !replaced.includes(price)), ...this.edited]);
  }

  /**
   * An entry counts from its first change on, even if the user then types the old value again.
   */
  override hasUnsavedWork(): boolean {
    return this.edited.size > 0;
  }

  /**
   * Asks only if something was changed. Any answer but the positive one, such as closing the
   * dialog, stays on the page.
   */
  override async onBackClick(): Promise<void> {
    if (this.hasUnsavedWork() && (await showQueryDialog("会员价尚未保存，确定要离开吗？")) !== DialogIndex.positive)
      return;
    closePageOf(this);
  }

  override getAppBarTitle(): string {
    return "会员价";
  }

  override renderContent(): ReactNode {
    if (this.memberInfoList.length === 0) return <KIVEmptyView tips="还没有会员类型" />;
    return (
      <>
        <HintBar text={this.lockReason} />
        <KivScrollView style={{ flex: 1 }}>
          <ListSettingItem title="零售价" content={this.priceText(this.retailPrice)} />
          {this.memberInfoList.map((entry) => this.renderEntry(entry))}
        </KivScrollView>
        {!this.lockReason && (
          <ToolBar>
            <ToolBarButtonStyle1 text="保存" onClick={() => this.save()} />
          </ToolBar>
        )}
      </>
    );
  }

  /**
   * A price of 0 is shown as a price; only a missing one becomes "-". An empty unit adds nothing,
   * while 22.5 with the unit 盒 gives "¥22.50/盒".
   */
  private priceText(price: number | undefined): string {
    if (price == null) return "-";
    const unit = this.props.goodsInfo.unitPreferPackage;
    return GoodsPriceUtils.inventoryMedicineBaseInfoPriceWithRMB({ price }) + (unit && `/${unit}`);
  }

  private renderEntry(entry: GoodsMultiPriceView): ReactNode {
    const decimals = priceDecimals(this.props.goodsInfo);
    const { discountType, discountValue } = entry;
    const isSpecial = discountType === SpecialPrice;
    const value = typedValueOf(entry);
    // For a special price the stored value is the price itself. Otherwise it is a fraction of the
    // retail price: 0.9 of 25 gives 22.5. A missing value stays missing, so that "-" is shown.
    const price =
      isSpecial || discountValue == null ? discountValue : discounted(this.retailPrice, discountValue, decimals);
    // An entry that follows its category is never typed in, so its discount appears as plain text.
    // The input below has the kind as its key, so switching between discount and special price
    // creates a new input instead of keeping the old text.
    const takesInput = !this.lockReason && discountType !== NoDiscount;
    return (
      <View key={entry.memberTypeId} style={{ marginTop: Sizes.dp8 }}>
        <ListSettingItem
          title={entry.memberCardName}
          content={specialMethodList.find((method) => method.value === discountType)?.label}
          bottomLine
          {...(!this.lockReason && {
            itemStyle: ListSettingItemStyle.expandIcon,
            onClick: () => void this.chooseMethod(entry),
          })}
        />
        {takesInput && (
          <ListSettingNumberItem
            key={discountType}
            title={isSpecial ? "特价" : "折扣"}
            value={value}
            unit={discountType === Discount ? "折" : undefined}
            placeholder="点击输入"
            formatter={[NumberOnlyFormatter(), PrecisionLimitFormatter(isSpecial ? decimals : 2)]}
            error={this.isWarning ? faultOf(entry, this.retailPrice) : undefined}
            onChanged={(typed) => this.onChangeDiscount(typed?.toString(), entry)}
            bottomLine
          />
        )}
        {!takesInput && !isSpecial && <ListSettingItem title="折扣" content={discountText(value)} bottomLine />}
        <ListSettingItem title="会员价" content={this.priceText(price)} />
      </View>
    );
  }
}

/**
 * Takes the value as it is typed, in tenths: 8.5 gives "8.5折", and 10 is the full price, which
 * means no discount.
 */
function discountText(tenths: number | undefined): string {
  if (tenths === undefined) return "-";
  return tenths === 10 ? "无折扣" : `${tenths}折`;
}
