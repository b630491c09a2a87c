import { type Json, ServiceError } from "../../http";
import { newId } from "../../ids";
import { type Catalogue, nameOf } from "../goods/goods";
import { goodsIdOf, orderedForms, partsOf } from "./consultation-forms";
import { isCharged, pricedSheet } from "./consultation-prices";

/** What the cashier's side knows of a form or line. */
export interface ChargedPart {
  chargeStatus: number;
  receivableFee?: number;
  receivedPrice?: number;
  refundedFee?: number;
}

/** A sheet as it will be stored in place of the one before: with ids and prices. Refused when it can't be taken whole. */
export function acceptedSheet(catalogue: Catalogue, clinicId: string, before: Json, sent: Json): Json {
  const { isOnline, consultationSheet, registration } = before;
  const medicalRecord = recordOf(before, sent.medicalRecord);
  // what the front desk has been paid isn't charged once more
  const registrationFee = registration?.paidFee === undefined ? sent.registrationFee : 0;
  const members = { registrationFee, isOnline, consultationSheet, registration, medicalRecord };
  const sheet = { ...structuredClone(sent), ...members };
  identify(sheet, before);
  keepCharged(sheet, before);
  for (const { form, lines } of orderedForms(sheet)) {
    if (!isAmount(form.doseCount || 1)) throw new ServiceError(400, "剂数不正确");
    for (const line of lines) requireComplete(catalogue, line);
  }
  return pricedSheet(catalogue, clinicId, sheet);
}

export function markCharged(sheet: Json, charged: ReadonlyMap<string, ChargedPart>): void {
  for (const [id, part] of partsOf(sheet)) {
    for (const member of chargeMembers) delete part[member];
    Object.assign(part, charged.get(id));
    const { medicinePriceInfo: medicines } = part;
    if (medicines) part.medicinePriceInfo = { totalPrice: medicines.totalPrice, ...charged.get(id) };
  }
}

const chargeMembers = ["chargeStatus", "receivableFee", "receivedPrice", "refundedFee"] as const;

/**
 * A part copied from another sheet has the id of its model. One without an id may have come before, when the device never
 * got the reply: then its key is known.
 */
function identify(next: Json, before: Json): void {
  const known = partsOf(before);
  const idsByKey = new Map([...known.values()].map(({ id, keyId }) => [keyId, id]));
  for (const { form, lines } of orderedForms(next)) {
    for (const part of [form, ...lines]) {
      part.id ||= idsByKey.get(part.keyId);
      // each known part is known once
      if (!part.id || !known.delete(part.id)) part.id = newId();
      part.keyId ||= part.id;
    }
  }
}

/** Only the cashier's side says what was charged. Such lines can't be changed here, nor what was bargained on their form. */
function keepCharged(next: Json, before: Json): void {
  for (const part of partsOf(next).values()) for (const member of chargeMembers) delete part[member];
  const sentForms = orderedForms(next);
  for (const { form, lines } of orderedForms(before)) {
    const charged = lines.filter(isCharged);
    if (charged.length === 0) continue;
    const sent = sentForms.find((one) => one.form.id === form.id);
    for (const line of charged) {
      const same = sent?.lines.find(({ id }) => id === line.id);
      if (!same || sent?.form.doseCount !== form.doseCount || !isSameOrder(same, line))
        throw new ServiceError(409, `${line.displayName ?? "项目"}已收费，不能修改`);
      Object.assign(same, line);
    }
    sent!.form.expectedTotalPrice = form.expectedTotalPrice;
  }
}

const isSameOrder = (one: Json, other: Json): boolean =>
  goodsIdOf(one) === goodsIdOf(other) && one.unit === other.unit && one.unitCount === other.unitCount;

function requireComplete(catalogue: Catalogue, line: Json): void {
  const goods = catalogue.find(goodsIdOf(line));
  const name = (goods && nameOf(goods)) ?? line.displayName ?? "项目";
  if (goods?.disableSell) throw new ServiceError(409, `${name}已停用，请移除后再提交`);
  if (!isAmount(line.unitCount ?? line.eqUnitCount)) throw new ServiceError(400, `请填写${name}的数量`);
}

const isAmount = (value: unknown): boolean => Number(value) > 0 && Number(value) < 1e6;

/** The record of a sheet keeps its id, whoever sends it. Clients send the obstetrical history as JSON text. */
export function recordOf({ medicalRecord: before }: Json, sent: Json | undefined): Json {
  if (!sent) return before;
  return { ...sent, obstetricalHistory: listOrText(sent.obstetricalHistory), id: before.id };
}

function listOrText(history: unknown): unknown {
  if (typeof history !== "string") return history;
  try {
    return JSON.parse(history);
  } catch {
    return history || undefined;
  }
}
