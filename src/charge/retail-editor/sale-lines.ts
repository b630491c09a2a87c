/*
 * Handles the events by which a cashier adds goods, copied prescriptions and herbal formulas to a
 * sale, or changes their teeth and removes formulas. Each handler works on the sale's current
 * sheet, changes it in place and then tells the sale, which is shared by all of them. Pages and
 * requests take time, during which the sheet may be replaced, so handlers compare it with the one
 * they began with or read it only afterwards. Goods and herbs being entered also go into the
 * sale's draft through `whileWriting`.
 */
import { DialogIndex, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { Toast } from "@/base-ui/toast/toast";
import { actionEvent } from "@/bloc/bloc";
import { UUIDGen } from "@/common-base-module/uuid";
import { HerbMeasure } from "@/data/medicine/herb-amount";
import { ChargeFormStatus, ChargeSourceFormType } from "../data/charge-codes";
import { ChargeForm, type ChargeInvoiceDetailData } from "../data/charge-records";
import type { DirectChargeMedicineAddInfo } from "../data/picked-goods";
import type { OpenBill } from "../sheet/bloc/open-bill";
import { _EventAddNewChargeItem, _EventShowHistory } from "../sheet/bloc/sheet-events";
import { sheetPages as pages } from "../sheet/bloc/sheet-pages";
import { fixAirPharmacyPrescription } from "../utils/air-pharmacy-orders";
import { ChargeItemModifyUtils } from "../utils/charge-item-modify-utils";
import { addMedicinesToChargeInvoice, toDirectChargeMedicineAddInfo } from "../utils/sheet-goods";
import { copyPrescriptions } from "./copy-prescriptions";
import * as events from "./edit-events";
import { editHerbs, putFormula } from "./edit-herbs";

/** How lines get into a sale: the cashier enters them himself. They are then changed like those of a bill, in `BillLines`. */
export class SaleLines {
  constructor(private readonly sale: OpenBill) {}

  /** The cashier chooses from the whole catalogue, and can change earlier choices. */
  @actionEvent(_EventAddNewChargeItem)
  async pickGoods(): Promise<void> {
    const { sheet } = this.sale;
    const medicineInfo = toDirectChargeMedicineAddInfo(sheet, false, HerbMeasure.herb);
    const picked = new Set(medicineInfo.goods.map(({ keyId }) => keyId));
    const lines = sheet.chargeForms?.flatMap(({ chargeFormItems = [] }) => chargeFormItems) ?? [];
    // The lines that the page starts with, found by key before it opens. They are handed over with
    // the new choice, so that earlier lines can be told from added ones.
    const oldChargeFormItems = lines.filter((item) => picked.has(item.compareKey()));
    const { departmentId } = sheet;
    // Used for drafts while the page is open and for the sheet at the end, so both get the lines
    // in the same way.
    const put = (detailData: ChargeInvoiceDetailData, medicines: DirectChargeMedicineAddInfo) =>
      addMedicinesToChargeInvoice({
        detailData,
        medicines,
        oldChargeFormItems,
        ...(departmentId && { departmentId }),
      });
    const pick = () =>
      pages.pickGoods({
        medicineInfo,
        onDeleteItems: (goods) => ChargeItemModifyUtils.checkDeleteChargeItems([], goods, sheet),
        onPreSave: (goods) => ChargeItemModifyUtils.checkModifyChargeItemsUnitCount([], goods, sheet),
      });
    // Gives nothing if the page is left without a choice.
    const medicines = await this.sale.whileWriting(pick, put);
    // the sale may have been loaded again meanwhile
    if (!medicines || sheet !== this.sale.sheet) return;
    put(sheet, medicines);
    this.sale.linesChanged();
  }

  /** Shows earlier prescriptions, which can be sold again. */
  @actionEvent(_EventShowHistory)
  async copyEarlier(): Promise<void> {
    const { sale } = this;
    const { patient } = sale.sheet;
    // The history can also be opened for a sale that can't be edited, but then only for viewing.
    const chosen = await pages.history({ patient: patient!, viewOnly: !sale.state.canEdit, hideCopyHistory: true });
    const visit = chosen?.outpatientData;
    // Skipped if no visit was chosen. The copy is missing too if loading fails.
    const copy = visit && (await sale.told.run("正在加载", () => copyPrescriptions(visit), "复制失败"));
    // Asked again because the sale may have stopped being editable while the history was open or
    // the goods were loading.
    if (!copy || !sale.state.canEdit) return;
    // Read only now, after the last wait, so the lines go into the sheet that the sale has at this
    // moment.
    const { sheet: detailData } = sale;
    for (const { medicines, usageInfo } of copy.picks) {
      addMedicinesToChargeInvoice({
        detailData,
        departmentId: detailData.departmentId,
        medicines,
        copyAddMedicine: true,
      });
      // each copied formula has its own form, which is now the last one
      if (usageInfo && medicines.goods.length > 0) detailData.chargeForms!.at(-1)!.usageInfo = usageInfo;
    }
    sale.linesChanged();
    // Comes last, as a notice only: the goods still on sale have been added even if others were
    // left out.
    if (copy.gone.length > 0) void Toast.show(`${copy.gone.join("、")}已停止销售，没有复制`, { warning: true });
  }

  @actionEvent(events._EventModifyGoodsToothNos)
  changeTeeth({ formItem, teeth }: events._EventModifyGoodsToothNos): void {
    formItem.toothNos = teeth;
    this.sale.changed();
  }

  @actionEvent(events._EventEditHerbs)
  async editHerbs({ chargeForm, isAirPharmacy }: events._EventEditHerbs): Promise<void> {
    const { sale } = this;
    const { sheet } = sale;
    const { patient, departmentId } = sheet;
    // A new formula stays outside the sheet until the editor gives an answer, so giving up needs
    // no cleaning up.
    const form = chargeForm ?? newFormula();
    if (isAirPharmacy) {
      form.sourceFormType = ChargeSourceFormType.airPharmacy;
      // some ways of preparing herbs are only possible for pieces
      for (const specification of ["中药颗粒", "中药饮片"]) {
        // The first specification that yields a vendor wins: if granules do, the second round ends
        // here and the form stays with granules. Pieces are tried only when granules found none.
        if (form.vendorId) break;
        form.specification = specification;
        await sale.told.run("正在加载", () => fixAirPharmacyPrescription(form));
        // Stops without a message when the step is no longer awaited, rather than opening the
        // editor afterwards.
        if (!sale.slowStep.isAwaited) return;
      }
      if (!form.vendorId) return void Toast.show("没有可用的空中药房", { warning: true });
    }
    const options = { patient, departmentId, sale, showFocus: !chargeForm };
    // Calls the imported function, not this method. Nothing is put into the sheet if the editor
    // was closed without an answer or the sale has another sheet by now.
    if (!(await editHerbs(form, options)) || sheet !== sale.sheet) return;
    putFormula(sheet, form);
    sale.linesChanged();
    // A new formula is put behind the others, so it is scrolled into view once the lines have been
    // updated.
    if (!chargeForm) sale.scrollTo(form.compareKey());
  }

  @actionEvent(events._EventDeleteChargeForm)
  async deleteFormula({ chargeForm }: events._EventDeleteChargeForm): Promise<void> {
    // Any answer but the positive one, including closing the dialog, keeps the formula.
    if ((await showQueryDialog("确定删除", "")) !== DialogIndex.positive) return;
    const { sheet } = this.sale;
    // Removes by identity, so the event has to carry the form object that is in the sheet.
    sheet.chargeForms = sheet.chargeForms?.filter((form) => form !== chargeForm);
    this.sale.linesChanged();
  }
}

function newFormula(): ChargeForm {
  // The generated key lets putFormula recognise the formula when its draft is written again. The
  // specification is a starting value, which is replaced when a vendor is sought for an outside
  // pharmacy.
  return Object.assign(new ChargeForm(), {
    keyId: UUIDGen.generate(),
    sourceFormType: ChargeSourceFormType.chinesePrescription,
    status: ChargeFormStatus.unCharged,
    specification: "中药饮片",
    chargeFormItems: [],
  });
}
