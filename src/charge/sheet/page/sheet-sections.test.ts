/*
 * Checks how the lines of a sheet are spread over cards, and how a formula is summed up in words.
 * cardsOf reduces the sections to title, names and sum, so that a whole bill can be compared at
 * once.
 */
import { expect, test } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { ChargeInvoiceType, ChargeSourceFormType } from "../../data/charge-codes";
import { ChargeInvoiceDetailData } from "../../data/charge-records";
import { herbsText, sectionsOf, sumOf } from "./sheet-sections";

const { registration, treatment, westernPrescription, chinesePrescription, decoction, goods } = ChargeSourceFormType;
/**
 * Each line costs 10 by default, so a card's sum tells how many of its lines are charged.
 */
const line = (name: string, members: object = {}) => ({ name, totalPrice: 10, ...members });
const cardsOf = (type: ChargeInvoiceType, chargeForms: object[]) => {
  const sheet = JsonMapper.deserialize(ChargeInvoiceDetailData, { type, chargeForms });
  return sectionsOf(sheet).map((section) => [
    section.title,
    section.lines.map(({ item }) => item.name).join(),
    sumOf(section),
  ]);
};

/**
 * 板蓝根 is not checked: it stays in its card but adds nothing, hence 10 for two lines. The decoction
 * fee gets no card.
 */
const forms = [
  { sourceFormType: registration, chargeFormItems: [line("挂号费")] },
  { sourceFormType: westernPrescription, chargeFormItems: [] },
  { sourceFormType: westernPrescription, chargeFormItems: [line("布洛芬"), line("板蓝根", { checked: false })] },
  { sourceFormType: treatment, chargeFormItems: [line("推拿")] },
  { sourceFormType: decoction, chargeFormItems: [line("加工费")] },
  { sourceFormType: westernPrescription, chargeFormItems: [line("阿奇霉素")] },
  { sourceFormType: chinesePrescription, chargeFormItems: [line("当归"), line("党参")] },
  { sourceFormType: westernPrescription, chargeFormItems: [line("维生素", { localAdd: true })] },
  { sourceFormType: goods, chargeFormItems: [line("口罩", { localAdd: true })] },
];

test("a visit's bill: treatments, numbered prescriptions, and what the cashier has added", () => {
  expect(cardsOf(ChargeInvoiceType.outpatient, forms)).toEqual([
    ["诊疗项目", "挂号费,推拿", 20],
    ["西药处方一", "布洛芬,板蓝根", 10],
    ["西药处方二", "阿奇霉素", 10],
    ["中药处方", "当归,党参", 20],
    ["添加项目", "维生素,口罩", 20],
  ]);
  // The empty prescription isn't shown but still counts towards the total of two, so the other one
  // keeps its number 一.
  expect(cardsOf(ChargeInvoiceType.outpatient, forms.slice(1, 3))).toEqual([["西药处方一", "布洛芬,板蓝根", 10]]);
});

test("a sale has one list, and formulas; a bill without forms has no cards", () => {
  expect(sectionsOf(new ChargeInvoiceDetailData())).toEqual([]);
  // In a sale, localAdd makes no difference: 维生素 and 口罩 share the list with 阿奇霉素.
  expect(cardsOf(ChargeInvoiceType.retail, forms.slice(5))).toEqual([
    ["收费项目", "阿奇霉素,维生素,口罩", 30],
    ["中药", "当归,党参", 20],
  ]);
});

test("a herb that stands twice in a formula counts once", () => {
  // The dose count is given on the lines alone, yet the text has 7剂, so the form has to derive it
  // from them.
  const form = {
    sourceFormType: chinesePrescription,
    chargeFormItems: ["1", "1", "2"].map((productId) => ({ productId, doseCount: 7 })),
  };
  const sheet = JsonMapper.deserialize(ChargeInvoiceDetailData, { chargeForms: [form] });
  expect(herbsText(sheet.chargeForms![0]!)).toBe("2味，7剂");
});
