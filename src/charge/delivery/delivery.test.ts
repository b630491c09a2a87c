/*
 * Tests the delivery part of a charge against the test service: the page for one parcel, the
 * editor of an address and the list of addresses. The pages aren't drawn. Requests go straight to
 * their blocs or to a button's handler, and the tests wait for the state or for the closing call
 * that follows. The setup signs in, loads one patient's sheet and replaces the navigator's `pop`,
 * so what a page would hand to its opener can be read from `close`. The teardown disposes the
 * blocs before it restores the mocks and signs out.
 */
import { goodsId } from "@service/world/goods/example-goods";
import { failOnLeaks } from "@testing/leaks";
import { signInAs, signOut } from "@testing/sign-in";
import { resetHost } from "@testing/toolkit";
import type { ReactElement } from "react";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import * as dialogs from "@/base-ui/dialog/confirm-dialog";
import { DialogIndex } from "@/base-ui/dialog/confirm-dialog";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import type { Bloc } from "@/bloc/bloc";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { PharmacyType } from "@/data/goods/goods-types";
import { MedicineScopeId, UsageScopeId } from "@/data/medicine/air-pharmacy-codes";
import { DeliveryInfo } from "@/data/patient/delivery-info";
import { Patient } from "@/data/patient/patient";
import { PatientAgent } from "@/data/patient/patient-agent";
import { DeliveryPayType } from "@/data/patient/patient-codes";
import { KIVNetworkError } from "@/net/api-errors";
import { ChargeAgent } from "../data/charge-agent";
import { ChargeListViewTabId, ChargeSourceFormType } from "../data/charge-codes";
import { ChargeInvoiceDetailData } from "../data/charge-records";
import { expectDeliveryFee } from "../utils/delivery-fee";
import { AddressEditPage, addressToEdit } from "./address-edit-page";
import { AddressSelectPage } from "./address-select-page";
import { AddressSelectPageBloc } from "./address-select-page-bloc";
import { DeliveryInfoEditPageBloc } from "./delivery-info-edit-page-bloc";

failOnLeaks();

/**
 * The blocs of the running test. A bloc that is made without `kept` isn't disposed by the
 * teardown.
 */
const blocs: Bloc<any>[] = [];
/**
 * Hands back the same bloc, so that it can be made and registered in one expression.
 */
const kept = <B extends Bloc<any>>(bloc: B): B => {
  blocs.push(bloc);
  return bloc;
};
const home = {
  deliveryName: "何美玲",
  deliveryMobile: "13900000008",
  addressDetail: "江畔路18号",
  addressProvinceId: "330000",
  addressProvinceName: "浙江省",
  addressCityId: "330100",
  addressCityName: "杭州市",
};
/**
 * Has no name on purpose: the outside pharmacy's test expects the bloc to find the name by this
 * id.
 */
const deliveryCompany = { id: "courier-swallow" };
/**
 * Makes a real `DeliveryInfo`, since code such as `partsOf` calls its methods, which a plain
 * object lacks.
 */
const addressOf = (members: object) => Object.assign(new DeliveryInfo(), members);

let chargeData: ChargeInvoiceDetailData;
let close: ReturnType<typeof vi.spyOn>;
// The order matters: the requests need the session, and the detail needs the id from the list.
// `pop` does nothing here, so a bloc stays usable after it has closed its page.
beforeEach(async () => {
  resetHost();
  await signInAs("cashier");
  const { result = [] } = (await ChargeAgent.getChargeInvoiceList({ tab: ChargeListViewTabId.tabNormal }))!;
  const { id } = result.find(({ patient }) => patient?.name === "何美玲")!;
  chargeData = await ChargeAgent.getChargeInvoiceDetail(id!);
  close = vi.spyOn(KIVNavigator, "pop").mockImplementation(() => {});
});
afterEach(async () => {
  // `splice(0)` empties the list while it hands over the blocs, so the next test doesn't dispose
  // them again.
  for (const bloc of blocs.splice(0)) bloc.dispose();
  vi.restoreAllMocks();
  await signOut();
});

test("a parcel goes to the chosen address with a courier who serves it, and its price is the service's", async () => {
  const patient = chargeData.patient!;
  const saved = await PatientAgent.createDeliverInfo(patient.id!, addressOf(home));
  const bloc = kept(new DeliveryInfoEditPageBloc({ patient, payTypeMutable: true, chargeData }));
  // Stands in for the user's choice on the address page. It must be in place before the bloc is
  // asked to open that page.
  vi.spyOn(AddressSelectPage, "show").mockResolvedValue({ address: saved });
  bloc.requestSelectDeliveryAddress();
  await vi.waitFor(() => expect(bloc.currentState.deliveryInfo.id).toBe(saved.id));
  await vi.waitFor(() => expect(bloc.currentState.deliveryCompanyList).toBeDefined());
  const { deliveryInfo, deliveryCompanyList } = bloc.currentState;
  // Couriers are on offer by now, but none is chosen on the user's behalf.
  expect(deliveryInfo.deliveryCompany).toBeUndefined();
  bloc.requestSelectDeliveryCompany(deliveryCompanyList!.find(({ name }) => name === "飞燕速运")!);
  await vi.waitFor(() => expect(bloc.currentState.deliveryFee).toBe(12));
  const { cashNow, freightCollect } = DeliveryPayType;
  // `deliveryInfo` was read before the courier was chosen. That it shows the later pay type proves
  // that the bloc changes this object in place, which the checks below rely on too.
  expect(deliveryInfo).toMatchObject({ id: saved.id, addressDetail: "江畔路18号", deliveryPayType: cashNow });
  // The sheet gets nothing while the page is open; the result goes to the opener through `pop`.
  expect(chargeData.deliveryInfo).toBeUndefined();

  bloc.requestSelectPayType(freightCollect);
  await vi.waitFor(() => expect(deliveryInfo.deliveryPayType).toBe(freightCollect));
  // this one is always paid by the sender
  bloc.requestSelectDeliveryCompany(deliveryCompanyList!.find(({ name }) => name === "运河快递")!);
  await vi.waitFor(() => expect(deliveryInfo.deliveryPayType).toBe(cashNow));
  // Closes with the courier and the pay type as they stand after the last switch, which is
  // `cashNow` again.
  await bloc.requestSubmit();
  expect(close).toHaveBeenCalledWith({ deliverInfo: deliveryInfo });

  // payment on delivery was agreed with the patient, so another courier doesn't change it
  const sent = addressOf({ ...saved, deliveryPayType: freightCollect, deliveryCompany: { id: "gone" } });
  // Opened without a sheet and without `payTypeMutable`. The courier "gone" isn't among those
  // offered, so the bloc drops it and reports it as lost until another is chosen.
  const pharmacy = kept(new DeliveryInfoEditPageBloc({ patient, deliveryInfo: sent }));
  await vi.waitFor(() => expect(pharmacy.currentState.isCourierLost).toBe(true));
  expect(pharmacy.currentState.deliveryInfo.deliveryCompany).toBeUndefined();
  pharmacy.requestSelectDeliveryCompany(deliveryCompanyList!.find(({ name }) => name === "运河快递")!);
  await vi.waitFor(() => expect(pharmacy.currentState.isCourierLost).toBe(false));
  // The same courier has turned the pay type to `cashNow` above, where it was mutable. Here it
  // must stay.
  expect(pharmacy.currentState.deliveryInfo.deliveryPayType).toBe(freightCollect);
});

test("an outside pharmacy sends its own order, for its own fee", async () => {
  // Replaces the cashier's session from the setup, as this sale belongs to another clinic.
  await signInAs("manager", "lakeside");
  const chargeFormItems = [{ productId: goodsId("astragalus"), unit: "g", unitCount: 15, doseCount: 7 }];
  const order = {
    sourceFormType: ChargeSourceFormType.airPharmacy,
    pharmacyType: PharmacyType.air,
    chargeFormItems,
    vendorId: "pharmacy-yunling",
    usageScopeId: UsageScopeId.zhiWan,
    medicineStateScopeId: MedicineScopeId.shuiWan,
  };
  const sale = JsonMapper.deserialize(ChargeInvoiceDetailData, { chargeForms: [order] });
  // The form is taken out of the sale and not built apart, so the check on `sale` below would also
  // notice if the bloc wrote to the form it was given.
  const [chargeForm] = sale.chargeForms!;
  // The later members win over those of `home`: the province becomes 广东省 while street and city
  // stay.
  const far = addressOf({ ...home, deliveryCompany, addressProvinceId: "440000", addressProvinceName: "广东省" });
  const options = { deliveryInfo: far, chargeData: sale, chargeForm: chargeForm! };
  const bloc = kept(new DeliveryInfoEditPageBloc(options));
  await vi.waitFor(() => expect(bloc.currentState.deliveryFee).toBe(18));
  // Only the id was given, so the name comes from the couriers that the bloc has loaded.
  expect(bloc.currentState.deliveryInfo.deliveryCompany?.name).toBe("飞燕速运");
  // A fee and a courier are already shown, yet neither the sale nor its form has received
  // anything.
  expect(sale).toMatchObject({ deliveryType__: undefined, chargeForms: [{ deliveryInfo: undefined }] });

  bloc.requestUpdateDeliveryNo("7700");
  // Going back hands over the edited parcel as well, with the new number, though nothing was
  // submitted.
  await bloc.requestBack();
  expect(close.mock.lastCall).toMatchObject([{ deliverInfo: { deliveryOrderNo: "7700" } }]);

  // A fee typed by hand replaces the 18 that was calculated.
  bloc.requestUpdateDeliveryFee(6);
  await vi.waitFor(() => expect(bloc.currentState.deliveryFee).toBe(6));
});

test("a fee that the cashier has set holds until the parcel goes elsewhere", async () => {
  // Zero is a fee like any other. If it were taken for a missing one, the bloc would fetch a price
  // and end at 12 instead of 0.
  expectDeliveryFee(chargeData, 0);
  const options = { patient: chargeData.patient!, deliveryInfo: addressOf({ ...home, deliveryCompany }), chargeData };
  const bloc = kept(new DeliveryInfoEditPageBloc(options));
  await vi.waitFor(() => expect(bloc.currentState.deliveryFee).toBe(0));

  // Only the street differs from `home`, and that already counts as another place: the fee of 0
  // gives way to the service's 12.
  vi.spyOn(AddressSelectPage, "show").mockResolvedValue({
    address: addressOf({ ...home, addressDetail: "文一路1号" }),
  });
  bloc.requestSelectDeliveryAddress();
  await vi.waitFor(() => expect(bloc.currentState.deliveryFee).toBe(12));
});

test("without an address nothing can be sent", async () => {
  const bloc = kept(new DeliveryInfoEditPageBloc({ chargeData }));
  // Waits for the couriers first, so that the refusal below is due to the address and not to a
  // page that is still loading.
  await vi.waitFor(() => expect(bloc.currentState.deliveryCompanyList).toBeDefined());
  await bloc.requestSubmit();
  // The page stays open and shows its hint instead of closing with an incomplete parcel.
  expect(bloc.currentState.showErrorHint).toBe(true);
  expect(close).not.toHaveBeenCalled();
});

test("a new address begins with the patient's number, in his country", () => {
  const patient = Object.assign(new Patient(), { mobile: "61234567", countryCode: "852" });
  const own = { deliveryMobile: "61234567", deliveryCountryCode: "852" };
  // Number and country code are taken over together, as 61234567 is only complete with 852. A
  // patient without a country gets 86.
  expect(addressToEdit({ patient })).toMatchObject(own);
  expect(addressToEdit({ patient: new Patient() })).toMatchObject({ deliveryCountryCode: "86" });
});

test("a new address is kept once, though the answer to it was lost", async () => {
  const patient = chargeData.patient!;
  // Asks the service afresh on every call, so the count before and the list after are independent
  // of what the page holds.
  const addresses = () => ChargeAgent.getDeliverList({ patientId: patient.id });
  const count = (await addresses()).length;
  // Taken before the spy replaces it, so that the call inside the mock isn't counted as one of the
  // page's. It is bound because it is called without its object.
  const create = PatientAgent.createDeliverInfo.bind(PatientAgent);
  vi.spyOn(PatientAgent, "createDeliverInfo").mockImplementationOnce(async (...request) => {
    // The address is stored first and the error comes after, so the service has it while the page
    // sees a failed request. Only the first call fails like this.
    await create(...request);
    throw new KIVNetworkError("", undefined, "", "");
  });
  const page = new AddressEditPage({ patient, deliveryInfo: addressOf({ ...home, addressDetail: "新塘路3号" }) });
  // The page isn't drawn, so the button is taken as an element and its handler is called directly.
  const [save] = page.getRightAppBarIcons() as ReactElement<{ onClick: () => void }>[];
  save!.props.onClick();
  await vi.waitFor(() => expect(close).toHaveBeenCalled());
  // The page closes with an id from the service although the first answer never arrived.
  expect(close.mock.lastCall).toMatchObject([{ address: { id: expect.any(String), addressDetail: "新塘路3号" } }]);
  // Exactly one more than before. Sending the address again as a new one would give `count + 2`.
  expect(await addresses()).toHaveLength(count + 1);
  expect(PatientAgent.createDeliverInfo).toHaveBeenCalledWith(patient.id, expect.anything(), "chain-qinghe");
  // React never mounted this page, so it won't unmount it either; the cleanup has to be called by
  // hand.
  page.componentWillUnmount();
});

test("an address keeps what a colleague has corrected meanwhile", async () => {
  const { id = "" } = chargeData.patient!;
  const opened = await PatientAgent.createDeliverInfo(id, addressOf({ ...home, addressDetail: "新塘路5号" }));
  // The page gets a copy of its own, so the colleague's change below can't reach it by way of a
  // shared object.
  const page = new AddressEditPage({ patient: chargeData.patient!, deliveryInfo: JsonMapper.copy(opened) });
  // Must come after the page was made: what the page was opened with has to be older than what is
  // stored.
  await PatientAgent.updateDeliverInfo(id, Object.assign(JsonMapper.copy(opened), { deliveryMobile: "13700000000" }));
  // Types a new street for the user. The cast is needed because `info` isn't open to callers.
  Object.assign((page as any).info, { addressDetail: "新塘路6号" });
  const [save] = page.getRightAppBarIcons() as ReactElement<{ onClick: () => void }>[];
  save!.props.onClick();
  await vi.waitFor(() => expect(close).toHaveBeenCalled());
  const stored = (await ChargeAgent.getDeliverList({ patientId: id })).find((address) => address.id === opened.id);
  // Opened with street 5 and number 13900000008. The user changes the street to 6, the colleague
  // the number to 13700000000, and both changes survive because they touch different parts.
  expect(stored).toMatchObject({ addressDetail: "新塘路6号", deliveryMobile: "13700000000" });
  page.componentWillUnmount();
});

test("going back from the addresses keeps the choice, unless that address was deleted", async () => {
  const patient = chargeData.patient!;
  const deliveryInfo = await PatientAgent.createDeliverInfo(patient.id!, addressOf(home));
  const bloc = kept(new AddressSelectPageBloc({ patient, deliveryInfo }));
  await vi.waitFor(() => expect(bloc.currentState.loading).toBe(false));
  bloc.requestBack();
  // `undefined` tells the opener that nothing changed. The empty object below means that the
  // address it holds is gone.
  await vi.waitFor(() => expect(close).toHaveBeenLastCalledWith(undefined));

  // Deleting asks first, and this answers yes.
  vi.spyOn(dialogs, "showQueryDialog").mockResolvedValue(DialogIndex.positive);
  const count = bloc.currentState.addresses.length;
  bloc.requestDeleteAddress(deliveryInfo);
  // Waits until the list is shorter, as going back earlier could still answer `undefined`.
  await vi.waitFor(() => expect(bloc.currentState.addresses).toHaveLength(count - 1));
  bloc.requestBack();
  await vi.waitFor(() => expect(close).toHaveBeenLastCalledWith({}));
});
