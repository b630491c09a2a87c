/*
 * Builds the example prepaid cards and finds them by patient or by id. A card has no chain of its
 * own, so `find` checks the chain of its patient. Expiry isn't stored as a state but compared with
 * the clock at each call.
 */
import { addMonths } from "date-fns";
import { exampleCards } from "../charge/example-offers";
import { goodsIdIn } from "../goods/example-goods";
import { exampleClinics } from "../people/example-people";
import type { World } from "../world";
import { examplePatients } from "./example-patients";
import { type Patient, Patients } from "./patients";

export interface CardService {
  goodsId: string;
  total: number;
  left: number;
}

/** A prepaid card. */
export interface PatientCard {
  id: string;
  name: string;
  patient: Patient;
  /** the balance of paid-in money and of bonus money */
  principal: number;
  present: number;
  endDate: Date;
  services: CardService[];
}

export class PatientCards {
  private readonly cards: PatientCard[];

  constructor(private readonly world: World) {
    // The end date is counted from the moment the store is built and keeps that time of day. Goods
    // keys are turned into the ids of the patient's chain.
    this.cards = exampleCards.map(({ patient: key, monthsLeft, services, ...card }) => {
      const { id, clinic } = examplePatients[key];
      const { chainId } = exampleClinics[clinic];
      return {
        ...card,
        patient: world.store(Patients).find(chainId, id)!,
        endDate: addMonths(world.now(), monthsLeft),
        services: services.map(({ goods, total, left }) => ({ goodsId: goodsIdIn(chainId, goods), total, left })),
      };
    });
  }

  of(patient: Patient): PatientCard[] {
    return this.cards.filter((card) => card.patient === patient);
  }

  find(chainId: string, id: string | undefined): PatientCard | undefined {
    return this.cards.find((card) => card.id === id && card.patient.chainId === chainId);
  }

  isExpired({ endDate }: PatientCard): boolean {
    // At the exact moment of `endDate` the card still counts as valid.
    return endDate < this.world.now();
  }
}
