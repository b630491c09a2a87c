import { format } from "date-fns";
import { newId } from "../../ids";
import type { Clinic } from "../people/people";
import type { World } from "../world";
import type { Patient } from "./patients";

/** A patient's visit. Its registration, consultation, charge and dispensing sheets all refer to it. */
export interface PatientOrder {
  id: string;
  /** the number for people and scanners: the day, and a number that is unique on that day in all clinics */
  no: string;
  clinic: Clinic;
  patient: Patient;
  created: Date;
}

export class PatientOrders {
  private readonly orders = new Map<string, PatientOrder>();

  constructor(private readonly world: World) {}

  open(clinic: Clinic, patient: Patient, created = this.world.now()): PatientOrder {
    const day = format(created, "yyyyMMdd");
    const ofTheDay = [...this.orders.values()].filter((order) => order.no.startsWith(day));
    const no = day + String(ofTheDay.length + 1).padStart(4, "0");
    const order = { id: newId(), no, clinic, patient, created };
    this.orders.set(order.id, order);
    return order;
  }

  /** Finds a visit in the whole chain. */
  find(chainId: string, id: string | undefined): PatientOrder | undefined {
    const order = this.orders.get(id ?? "");
    return order?.clinic.chainId === chainId ? order : undefined;
  }

  findByNo(chainId: string, no: string | undefined): PatientOrder | undefined {
    return [...this.orders.values()].find((order) => order.clinic.chainId === chainId && order.no === no);
  }
}
