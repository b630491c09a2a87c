/*
 * Fills the service with the records that the measurements open, each in a very large and a usual
 * size. `makeLargeRecords` creates goods, stock, drafts and prescriptions through the service's
 * own requests, signed in as a manager and a doctor. `fillChat` writes to the conversations
 * directly and is called later, when the phone has already seen the chat. The measurements find
 * everything by the texts in `sizes`, and run once per size through `atBothSizes`.
 */
import type { Service } from "../../service/app";
import type { Json } from "../../service/http";
import { signIn } from "../../service/testing";
import { Conversations } from "../../service/world/chat/conversations";
import { examplePeople } from "../../service/world/people/example-people";
import { People } from "../../service/world/people/people";
import { GoodsTypeId } from "../../src/data/goods/goods-types";
import { IMMsgType } from "../../src/outpatient/data/online/im-codes";

type Client = ReturnType<typeof signIn>;

/** The sizes of the test data, with the texts by which it is found: the largest possible and the usual one. */
export const sizes = {
  large: {
    check: "年终盘点",
    checked: 2000,
    supplier: "北山药业",
    received: 200,
    patient: "贺兰山",
    herbs: 80,
    chat: "王小满",
    messages: 2000,
  },
  everyday: {
    check: "抽查盘点",
    checked: 20,
    supplier: "南山药业",
    received: 20,
    patient: "贺小川",
    herbs: 10,
    chat: "孙国强",
    messages: 30,
  },
};

/**
 * Both sizes have the same fields, so the type of one fits the other.
 */
export type Size = (typeof sizes)["large"];

/**
 * The second measurement starts when the first is finished, as both use the same phone.
 */
export const atBothSizes = async <T>(measure: (size: Size) => Promise<T>) => ({
  large: await measure(sizes.large),
  everyday: await measure(sizes.everyday),
});

/** Creates a number of goods with enough stock. */
async function stocked(manager: Client, count: number, name: string, goods: Json): Promise<Json[]> {
  // The requests run side by side, but `Promise.all` keeps the order of the index. The first item
  // is therefore number 1, and the measurements look for such names, like 药品1.
  const made: Json[] = await Promise.all(
    Array.from({ length: count }, (_, index) =>
      manager.post("goods", { ...goods, medicineCadn: `${name}${index + 1}` }),
    ),
  );
  const { rows: suppliers } = await manager.get("goods/supplier/search");
  // Tablets are received by the package (盒). The herbs have no package unit, so they fall back to
  // their piece unit (g).
  const useUnit = goods.packageUnit ?? goods.pieceUnit;
  const list = made.map(({ id: goodsId }) => ({ goodsId, useUnit, useCount: 5000, useUnitCostPrice: 0.1 }));
  await manager.post("goods/stocks/in/orders", { supplierId: suppliers[0].id, list });
  return made;
}

export async function makeLargeRecords(service: Service): Promise<void> {
  const manager = signIn(service, "manager");
  const doctor = signIn(service, "doctor");
  const { medicineWest, medicineChinesePiece } = GoodsTypeId;
  const tablets = { typeId: medicineWest, packageUnit: "盒", pieceNum: 12, pieceUnit: "片", packagePrice: 20 };
  // Made once for the large size. The usual size takes the first of the same goods, for example 20
  // of the 2,000 medicines for its stock check.
  const medicines = await stocked(manager, sizes.large.checked, "药品", tablets);
  const pieces = { typeId: medicineChinesePiece, pieceUnit: "g", piecePrice: 0.2 };
  const herbs = await stocked(manager, sizes.large.herbs, "草药", pieces);

  for (const size of Object.values(sizes)) {
    // The expected count of 5000 equals the quantity that `stocked` has received for each item.
    await manager.post("goods/stocks/check/orders/draft", {
      comment: size.check,
      list: medicines.slice(0, size.checked).map(({ id: goodsId }) => ({ goodsId, beforePackageCount: 5000 })),
    });
    const supplier = await manager.post("goods/supplier", { name: size.supplier });
    // Stays a draft, so that its inputs can still be edited when it is opened.
    await manager.post("goods/stocks/in/draft", {
      supplierId: supplier.id,
      supplier,
      list: medicines
        .slice(0, size.received)
        .map(({ id: goodsId }) => ({ goodsId, useUnit: "盒", useCount: 5, useUnitCostPrice: 10 })),
    });
    const prescriptionFormItems = herbs
      .slice(0, size.herbs)
      .map(({ id: goodsId }) => ({ goodsId, unit: "g", unitCount: 10 }));
    // Each patient gets one prescription, with the first 80 or the first 10 herbs.
    await doctor.post("outpatients", {
      patient: { name: size.patient, sex: "女", age: { year: 40 } },
      prescriptionChineseForms: [{ specification: "中药饮片", doseCount: 7, prescriptionFormItems }],
    });
  }
}

/** Adds messages while the phone is offline, so that it gets all of them when it opens the chat. */
export function fillChat({ world }: Service, { chat, messages }: Size): void {
  const store = world.store(Conversations);
  // The chats aren't created here: a conversation with a patient of this name has to exist
  // already.
  const conversation = store.conversations.find(({ patient }) => patient.name === chat)!;
  const staff = world.store(People).employee(examplePeople.cashier.id);
  // Counts from the messages already there, so a chat with 12 messages gets 18 more to reach 30.
  // Odd numbers come from the cashier and even ones have no staff sender. The text has three
  // lengths: number 6 repeats the extra sentence 0 times, number 7 once and number 8 twice.
  for (let no = conversation.messages.length; no < messages; no++)
    store.post(conversation, {
      from: no % 2 ? staff : undefined,
      msgType: IMMsgType.text,
      body: { text: `今天好多了，${"还有一点咳嗽。".repeat(no % 3)}` },
    });
}
