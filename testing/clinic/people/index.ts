import type { PersonKey } from "@service/world/people/example-people";
import type { Steps } from "../walk";
import { cashier } from "./cashier";
import { doctor } from "./doctor";
import { pharmacist } from "./pharmacist";

/** Who works in the clinic, and what he does there. */
export const desks: Partial<Record<PersonKey, Steps>> = { cashier, doctor, pharmacist };
