/*
 * Opens real pages for goods and discounts from the gallery, each with just enough input to work.
 * The page modules are imported on the press of a button, so drawing the gallery doesn't load
 * them. The product and medicine pages end in a toast with the names of what was chosen, and the
 * discount dialog first needs a bill from the server.
 */
import type { ReactNode } from "react";
import { errorSummary } from "@/base-business/error-text";
import { Toast } from "@/base-ui/toast/toast";
import { ChargeAgent } from "@/charge/data/charge-agent";
import { ChargeListViewTabId } from "@/charge/data/charge-codes";
import { GoodsAgent } from "@/data/goods/goods-agent";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { OutpatientInvoiceDetail } from "@/outpatient/data/consultation-sheet";
import { type MedicineUsageInput, MedicineUsageParams } from "@/outpatient/data/medicine/medicine-usage-params";
import { Opener, Sample } from "./sample";

/**
 * A function, so that each opening gets new params and a new sheet and nothing carries over from
 * the last visit.
 */
const emptySheet = () => ({
  params: new MedicineUsageParams({ title: "诊疗项目" }),
  detailData: new OutpatientInvoiceDetail(),
  disableAddPrescription: false,
});

/**
 * Stays silent when the page was left without a choice, whether that gives undefined or an empty
 * list.
 */
function tell(chosen: GoodsInfo[] | undefined): void {
  if (chosen?.length) void Toast.show(chosen.map(({ displayName }) => displayName).join("、"));
}
/**
 * Looks only at the first group of medicines in the answer. A missing step on the way there gives
 * undefined, and then no toast.
 */
const tellProducts = (answer: MedicineUsageInput | undefined) => tell(answer?.medicines?.[0]?.selectedMedicines);

async function editProducts(): Promise<void> {
  const { ProductAddPage } = await import("@/outpatient/product-add-page/page/product-add-page");
  tellProducts(await ProductAddPage.show(emptySheet()));
}

async function searchProduct(): Promise<void> {
  const { ProductAddPageSearch } = await import("@/outpatient/product-add-page/page/product-add-page-search");
  tellProducts(await ProductAddPageSearch.show(emptySheet()));
}

async function searchMedicine(): Promise<void> {
  const { MedicineSearchPage } = await import("@/outpatient/prescription-editor/page/medicine-search-page");
  const goods = await MedicineSearchPage.show({ search: (keyword) => GoodsAgent.searchWesternMedicine(keyword) });
  // This page gives a single item, so it is wrapped in a list for tell; undefined is passed on as
  // it is.
  tell(goods && [goods]);
}

/** Opens the choice of discounts for the first unpaid bill. */
async function chooseDiscounts(): Promise<void> {
  try {
    // The default covers an answer without a result, and an empty list leaves bill undefined, so
    // both end at the check below.
    const { result: [bill] = [] } = await ChargeAgent.getChargeInvoiceList({ tab: ChargeListViewTabId.tabNormal });
    if (!bill?.id) return void Toast.show("没有待收费的收费单");
    // The entry from the list only supplies the id; the dialog gets the detail that is loaded
    // here.
    const detailData = await ChargeAgent.getChargeInvoiceDetail(bill.id);
    const { DiscountCardDialog } = await import("@/charge/discount-card/discount-card-dialog");
    // Awaited, so that an error inside the dialog also reaches the catch below, like one from the
    // requests or the import.
    await DiscountCardDialog.show({ detailData, canModify: true });
  } catch (error) {
    void Toast.show(errorSummary(error), { warning: true });
  }
}

/** These pages show real data of the clinic, but don't save anything. */
export const GoodsPagesSection = (): ReactNode => (
  <Sample label="示例页">
    <Opener text="项目列表" open={editProducts} />
    <Opener text="项目搜索" open={searchProduct} />
    <Opener text="药品搜索" open={searchMedicine} />
    <Opener text="收费优惠" open={chooseDiscounts} />
  </Sample>
);
