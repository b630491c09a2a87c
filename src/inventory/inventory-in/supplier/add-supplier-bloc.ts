/*
 * Keeps the form for a new supplier, checks what is typed and saves it. The request methods
 * dispatch events, and their handlers change one shared State and then call update. An edit clears
 * the errors of the members it touches, a check may set one, and a submit goes on only when none
 * is left. Saving runs through a SureRequest, which is also given a lookup for a supplier with the
 * same details. Success closes the page with the saved supplier.
 */
import { errorToStr } from "@/base-business/error-text";
import { showConfirmDialog } from "@/base-ui/dialog/confirm-dialog";
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { SureRequest } from "@/base-ui/toast/sure-request";
import { Toast } from "@/base-ui/toast/toast";
import { actionEvent, BlocEvent } from "@/bloc/bloc";
import { PharmacyType } from "@/data/goods/goods-types";
import { SupplierItemStatus } from "@/data/goods/stock-codes";
import { SupplierItem } from "@/data/goods/supplier";
import { InventoryInAgent } from "../data/inventory-in-agent";
import { StockInBloc } from "../stock-in-bloc";

type Checked = "name" | "license" | "mobile" | "extendInfo";

export class State {
  supplier = new SupplierItem();
  /** each error stays until the user changes the value */
  errors: Partial<Record<Checked, string>> = {};
}

/**
 * Digits and hyphens only, 5 to 20 characters: "1234" fails and "010-1234" passes. A blank number
 * never gets this far, because the check handler skips blank values.
 */
const contactNumber = /^[\d-]{5,20}$/;

/**
 * Checks of entered values. If the service doesn't answer, there is no error, because it checks them again when saving.
 */
const checks = {
  name: async (name: string) =>
    !!(await InventoryInAgent.checkRepeatSupplier(name).catchIgnore())?.length && "该供应商已存在",
  license: async (license: string) =>
    !!(await InventoryInAgent.checkRepeatLicense(license).catchIgnore())?.length && "该许可证号已存在",
  mobile: async (mobile: string) => !contactNumber.test(mobile) && "请输入正确格式的联系方式",
};

/** Finds a supplier with exactly these details, in case the answer to saving was lost. */
async function findSupplier(
  texts: Partial<SupplierItem> & { name: string },
  pharmacyType: PharmacyType | undefined,
): Promise<SupplierItem | undefined> {
  const status = String(SupplierItemStatus.enable);
  const query = { clinicId: "", keyword: texts.name.trim(), status, pharmacyType };
  const members = Object.keys(texts) as ("name" | "license" | "contact" | "mobile" | "mark")[];
  // The keyword can also bring up similar suppliers, so each text has to agree. Both sides are
  // trimmed, and a missing member equals an empty one: a supplier without a contact matches a form
  // where that was left blank.
  return (await InventoryInAgent.getSupplierList(query)).find((supplier) =>
    members.every((member) => (supplier[member] ?? "").trim() === (texts[member] ?? "").trim()),
  );
}

class _EventEdit extends BlocEvent {
  constructor(readonly changes: Partial<SupplierItem>) {
    super();
  }
}
class _EventCheck extends BlocEvent {
  constructor(readonly member: keyof typeof checks) {
    super();
  }
}
class _EventSubmit extends BlocEvent {}

/** A new supplier. */
export class AddSupplierBloc extends StockInBloc<State> {
  protected readonly innerState = new State();
  private readonly request = new SureRequest(this);

  constructor(private readonly pharmacyType: PharmacyType | undefined) {
    super();
  }

  override get hasUnsavedWork(): boolean {
    return Object.values(this.innerState.supplier).some(Boolean);
  }

  /** Whether the types of goods have to be entered. Only suppliers of virtual pharmacies need them. */
  get needsSuppliedTypes(): boolean {
    return this.pharmacyType === PharmacyType.virtual;
  }

  requestEdit(changes: Partial<SupplierItem>): Promise<void> {
    return this.dispatch(new _EventEdit(changes));
  }
  requestSelectSuppliedType(type: number, check: boolean): Promise<void> {
    // The type is taken out first and put back at the end if it is ticked, so a repeated tick
    // can't list it twice.
    const others = this.innerState.supplier.extendInfo?.restrictGoodsTypeIds?.filter((id) => id !== type) ?? [];
    return this.requestEdit({ extendInfo: { restrictGoodsTypeIds: check ? [...others, type] : others } });
  }
  /** Checks a value after the user has entered it. */
  requestCheck(member: keyof typeof checks): Promise<void> {
    return this.dispatch(new _EventCheck(member));
  }
  requestSubmit(): Promise<void> {
    return this.dispatch(new _EventSubmit());
  }

  @actionEvent(_EventEdit)
  protected _mapEventEdit({ changes }: _EventEdit): void {
    const { supplier, errors } = this.innerState;
    Object.assign(supplier, changes);
    for (const member of Object.keys(changes)) delete errors[member as Checked];
    this.update();
  }

  @actionEvent(_EventCheck)
  protected async _mapEventCheck({ member }: Pick<_EventCheck, "member">): Promise<void> {
    const { supplier, errors } = this.innerState;
    const typed = supplier[member];
    const error = typed?.trim() && (await checks[member](typed.trim()));
    // The check may have taken a while. Its result is dropped if the value was edited meanwhile,
    // if an error is already shown, while a save is running or after the page has gone.
    if (!error || errors[member] || supplier[member] !== typed || this.request.isRunning || this.isDisposed) return;
    // After a save with an unknown outcome, the name and license found may be those of this very
    // supplier. An error would then block the retry, so only the contact number is still judged.
    if (this.request.isUnsure && member !== "mobile") return;
    errors[member] = error;
    void Toast.show(error, { warning: true });
    this.update();
  }

  @actionEvent(_EventSubmit)
  protected async _mapEventSubmit(): Promise<void> {
    const { supplier, errors } = this.innerState;
    // The input may still have the focus, so its check may not have run yet. The handler is called
    // directly and awaited, so that its error is there before the errors are counted.
    await this._mapEventCheck({ member: "mobile" });
    const { name = "", license = "", contact = "", mobile = "", mark = "", extendInfo } = supplier;
    if (!name.trim()) errors.name = "请输入供应商名称";
    if (this.needsSuppliedTypes && !extendInfo?.restrictGoodsTypeIds?.length) errors.extendInfo = "请选择供应类型";
    this.update();
    // Errors from earlier checks count too: a name reported as a duplicate blocks saving until it
    // is edited.
    if (Object.keys(errors).length > 0) return;
    const texts = { name, license, contact, mobile, mark };
    const request = { ...texts, status: SupplierItemStatus.enable, pharmacyType: this.pharmacyType, extendInfo };
    const find = () => findSupplier(texts, this.pharmacyType);
    try {
      const added = await this.request.once("正在保存", () => InventoryInAgent.addNewSupplier(request), find);
      // Without a result the page stays open and keeps what was entered.
      if (!added) return;
      closePageOf(this, added);
      void Toast.show("添加成功", { success: true });
    } catch (error) {
      await showConfirmDialog("", errorToStr(error));
    }
  }
}
