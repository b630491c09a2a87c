import { type Json, ServiceError } from "../../http";
import { newId } from "../../ids";
import { type Catalogue, nameOf } from "../goods/goods";
import type { Clinic } from "../people/people";
import { goodsIdOf, orderedForms, partsOf } from "./consultation-forms";
import { isCharged, pricedSheet } from "./consultation-prices";

export interface ChargedFees {
  receivableFee?: number;
  receivedPrice?: number;
  refundedFee?: number;
}

/** The payment state of a form or line. */
export interface ChargedPart extends ChargedFees {
  chargeStatus: number;
  /** of a form: its fees without those for processing */
  medicines?: ChargedFees;
}

/** Checks a sheet from the client and adds ids and prices. It can then replace the stored one. */
export function acceptedSheet(catalogue: Catalogue, clinic: Clinic, before: Json, sent: Json): Json {
  const { isOnline, consultationSheet, registration } = before;
  const medicalRecord = recordOf(before, sent.medicalRecord);
  // if the front desk was already paid, the fee isn't charged again
  const registrationFee = registration?.paidFee === undefined ? sent.registrationFee : 0;
  const members = { registrationFee, isOnline, consultationSheet, registration, medicalRecord };
  const sheet = { ...structuredClone(sent), ...members };
  identify(sheet, before);
  keepCharged(sheet, before);
  for (const { form, lines } of orderedForms(sheet)) {
    if (!isAmount(form.doseCount || 1)) throw new ServiceError(400, "剂数不正确");
    // what is paid stays, even if its goods isn't sold any more
    for (const line of lines) if (!isCharged(line)) requireComplete(catalogue, line);
  }
  return pricedSheet(catalogue, clinic, sheet);
}

export function markCharged(sheet: Json, charged: ReadonlyMap<string, ChargedPart>): void {
  for (const [id, part] of partsOf(sheet)) {
    for (const member of chargeMembers) delete part[member];
    const { medicines, ...state } = charged.get(id) ?? {};
    Object.assign(part, state);
    if (part.medicinePriceInfo)
      part.medicinePriceInfo = { totalPrice: part.medicinePriceInfo.totalPrice, ...medicines };
  }
}

const chargeMembers = ["chargeStatus", "receivableFee", "receivedPrice", "refundedFee"] as const;

/**
 * Gives forms and lines their ids. Those copied from another sheet get new ones. Those without an id may have been sent
 * before, if the device didn't get the reply: they are found by `keyId`.
 */
function identify(next: Json, before: Json): void {
  const known = partsOf(before);
  const idsByKey = new Map([...known.values()].map(({ id, keyId }) => [keyId, id]));
  for (const { form, lines } of orderedForms(next)) {
    for (const part of [form, ...lines]) {
      part.id ||= idsByKey.get(part.keyId);
      // each id can only be used once
      if (!part.id || !known.delete(part.id)) part.id = newId();
      part.keyId ||= part.id;
    }
  }
}

/**
 * Keeps charged lines, and what is charged of their form, as they were. What is charged is never taken from the client.
 */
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
        throw new ServiceError(400, `${line.displayName ?? "项目"}已收费，不能修改`);
      Object.assign(same, line);
    }
    for (const member of [...chargeMembers, "expectedTotalPrice"]) sent!.form[member] = form[member];
  }
}

const isSameOrder = (one: Json, other: Json): boolean =>
  goodsIdOf(one) === goodsIdOf(other) && one.unit === other.unit && one.unitCount === other.unitCount;

function requireComplete(catalogue: Catalogue, line: Json): void {
  const goods = catalogue.find(goodsIdOf(line));
  const name = (goods && nameOf(goods)) ?? line.displayName ?? "项目";
  if (goods?.disableSell) throw new ServiceError(400, `${name}已停用，请移除后再提交`);
  if (!isAmount(line.unitCount ?? line.eqUnitCount)) throw new ServiceError(400, `请填写${name}的数量`);
}

const isAmount = (value: unknown): boolean => Number(value) > 0 && Number(value) < 1e6;

/** The medical record to store. It keeps its id. Clients send the obstetrical history as JSON text. */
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
