/*
 * Shows the inputs for prescriptions: address, usage keyboards, pickers, amount, short stock and
 * medicine search. The controls for address, usage and amount take a value and report changes, so
 * a small component around each holds that value. The usage pickers behind buttons are started
 * directly, and what they return is dropped. The search sits in a bottom panel, and its hits go
 * from GoodsAgent through state into two lists, in stock and out of stock.
 */
import { View } from "@host";
import { type ReactNode, useRef, useState } from "react";
import { ListSettingItem, ListSettingItemStyle } from "@/base-ui/settings/list-setting-item";
import { showBottomPanel } from "@/base-ui/sheet/bottom-panel";
import { CustomInput } from "@/base-ui/text-input/custom-input";
import type { KeyboardBuilder } from "@/base-ui/text-input/kiv-text-input";
import { SafeAreaBottomView } from "@/base-ui/views/safe-area-view";
import { type AddressPickerAddressInfo, showAddressPicker } from "@/base-ui/widgets/address/address-picker";
import { MedicineSearchInput } from "@/base-ui/widgets/medicine/medicine-search-input";
import { MedicineUsagePicker } from "@/base-ui/widgets/medicine/medicine-usage-picker";
import { NumberStepperInputView } from "@/base-ui/widgets/medicine/number-stepper-input-view";
import { StockNotEnoughTextView } from "@/base-ui/widgets/medicine/stock-not-enough-text-view";
import {
  ChineseAirPharmacyKeLiKeyboard,
  ChineseMedicineUsageDaysKeyboard,
  ExternalMedicineAcuRequirementKeyboard,
  ExternalMedicineCountTypeKeyboard,
  ExternalMedicineFreqKeyboard,
  ExternalMedicineRequirementKeyboard,
  MultiplePharmacyTypeKeyboard,
  WesternMedicineAstKeyboard,
  WesternMedicineFreqKeyboard,
  WesternMedicineRemarkKeyboard,
  WesternMedicineUsageKeyboard,
} from "@/base-ui/widgets/medicine/usage-keyboards";
import { GoodsAgent } from "@/data/goods/goods-agent";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { StockInfo } from "@/data/goods/goods-stock";
import { GoodsType } from "@/data/goods/goods-types";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { Opener, PageGround, Sample } from "./sample";

/**
 * The picker starts from the address held here, undefined at first, and the row shows its
 * displayString once there is one.
 */
function Address(): ReactNode {
  const [address, setAddress] = useState<AddressPickerAddressInfo>();
  // A result of null or undefined leaves the old address in place; without the fallback it would
  // clear the row.
  const choose = async () => setAddress((await showAddressPicker(address)) ?? address);
  return (
    <ListSettingItem
      title="地区"
      content={address?.displayString}
      itemStyle={ListSettingItemStyle.expandIcon}
      bottomLine
      onClick={choose}
    />
  );
}

/** An input with a keyboard of prepared phrases. */
function Usage({ title, keyboard }: { title: string; keyboard(value: string): KeyboardBuilder }): ReactNode {
  // This one string feeds both the input and the keyboard. keyboard(value) runs whenever
  // contentBuilder does, so the keyboard is built from the current text, and a change goes through
  // setValue into the next one.
  const [value, setValue] = useState("");
  return (
    <ListSettingItem
      title={title}
      bottomLine
      contentStyle={{ alignItems: "flex-end", paddingVertical: 0 }}
      contentBuilder={() => (
        <CustomInput
          type="select"
          style={{ width: Sizes.dp160 }}
          value={value}
          customKeyboardBuilder={keyboard(value)}
          onChange={setValue}
        />
      )}
    />
  );
}

/**
 * Starts at 1 and gives the stepper the bounds 0 and 20. The value is stored as onChanged reports
 * it, without a check here.
 */
function Stepper(): ReactNode {
  const [value, setValue] = useState(1);
  return (
    <NumberStepperInputView
      style={{ width: Sizes.dp160 }}
      value={value}
      minCount={0}
      maxCount={20}
      onChanged={setValue}
    />
  );
}

function ShortStock(): ReactNode {
  // The tip opens through a method of the mounted view and not through a prop, so the button
  // beside it needs this ref. While the ref is null, the optional call does nothing.
  const line = useRef<StockNotEnoughTextView>(null);
  // The handlers are empty: the entries only fill the tip, and choosing one has no effect here.
  const operations = ["备注", "处方类型", "删除"].map((text) => ({ text, handleClick: () => {} }));
  return (
    <View style={{ ...KIVStyles.rowAlignCenter, gap: Sizes.dp12 }}>
      <StockNotEnoughTextView
        ref={line}
        goodsStock={new StockInfo(false, "库存不足，剩余2盒")}
        hasOtherOperate
        tipContent={operations}
      />
      <Opener text="操作" open={() => line.current?.showOperateTip()} />
    </View>
  );
}

function Search(): ReactNode {
  // One array holds all hits. Both lists are filtered from it on each render, so an item stands in
  // exactly one of them, and clearing the array after a selection empties both.
  const [found, setFound] = useState<GoodsInfo[]>([]);
  // Empty text clears the hits without a request. For other text, a result of null or undefined
  // becomes an empty array, because the filters below need one.
  const search = async (text: string) =>
    setFound(text ? ((await GoodsAgent.searchAllGoods(text, GoodsType.medicine).catchIgnore()) ?? []) : []);
  return (
    <MedicineSearchInput
      placeholder="输入药品拼音码"
      medicineList={found.filter((goods) => goods.hasStock)}
      medicineNotStockList={found.filter((goods) => !goods.hasStock)}
      onChange={search}
      onSelectItem={() => setFound([])}
    />
  );
}

/** At the bottom, because the field is made for the lower end of a page. */
const AddPage = (): ReactNode => (
  <View style={{ flex: 1, justifyContent: "flex-end", backgroundColor: Colors.white }}>
    <Search />
    <SafeAreaBottomView />
  </View>
);

/**
 * Each Usage gets a function and not a finished keyboard, because the text lives inside Usage and
 * is known only there. The keyboards for remarks and medicine sources take a second argument
 * besides the text.
 */
export const MedicineSection = (): ReactNode => (
  <>
    <PageGround>
      <Address />
      <Usage title="用法" keyboard={(value) => new WesternMedicineUsageKeyboard(value)} />
      <Usage title="频率" keyboard={(value) => new WesternMedicineFreqKeyboard(value)} />
      <Usage title="备注" keyboard={(value) => new WesternMedicineRemarkKeyboard(value, true)} />
      <Usage title="皮试" keyboard={(value) => new WesternMedicineAstKeyboard(value)} />
      <Usage title="服用天数" keyboard={(value) => new ChineseMedicineUsageDaysKeyboard(value)} />
      <Usage title="每剂袋数" keyboard={(value) => new ChineseAirPharmacyKeLiKeyboard(value)} />
      <Usage title="外治频率" keyboard={(value) => new ExternalMedicineFreqKeyboard(value)} />
      <Usage title="计数方式" keyboard={(value) => new ExternalMedicineCountTypeKeyboard(value)} />
      <Usage title="贴敷时长" keyboard={(value) => new ExternalMedicineRequirementKeyboard(value)} />
      <Usage title="手法" keyboard={(value) => new ExternalMedicineAcuRequirementKeyboard(value)} />
      <Usage title="药品来源" keyboard={(value) => new MultiplePharmacyTypeKeyboard(value, ["西药房", "中药房"])} />
    </PageGround>
    <Sample label="西药">
      <Opener text="用法" open={() => MedicineUsagePicker.chooseWesternMedicineUsage({ name: "口服" })} />
      <Opener text="频率" open={() => MedicineUsagePicker.chooseWesternMedicineFreq()} />
      <Opener
        text="备注"
        open={() => MedicineUsagePicker.showCustomUsageDialog({ title: "备注", value: "饭后服用", maxLength: 200 })}
      />
    </Sample>
    <Sample label="中药">
      <Opener text="用法" open={() => MedicineUsagePicker.chooseChineseMedicineUsage({ name: "温水送服" })} />
      <Opener text="每日剂量" open={() => MedicineUsagePicker.chooseChineseMedicineDailyDosage()} />
      <Opener text="煎法" open={() => MedicineUsagePicker.chooseChineseSpecialRequirement({ name: "后下" })} />
    </Sample>
    <Sample label="数量">
      <Stepper />
    </Sample>
    <Sample label="库存">
      <ShortStock />
    </Sample>
    <Sample label="添加药品">
      <Opener text="搜索" open={() => showBottomPanel(<AddPage />)} />
    </Sample>
  </>
);
