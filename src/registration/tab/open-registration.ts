import { urlDispatcher } from "@/url-dispatcher/url-dispatcher";
import { URLProtocols } from "@/url-dispatcher/url-protocols";
import { RegistrationTabType } from "../data/registration-codes";
import type { RegistrationDetail } from "../data/registration-records";

const sheetOf = (type: RegistrationTabType): string =>
  type === RegistrationTabType.appointment ? URLProtocols.APPOINTMENT_DETAIL : URLProtocols.REGISTRATION_DETAIL;

export function openRegistration(type: RegistrationTabType, { id }: RegistrationDetail): void {
  urlDispatcher.open(`${sheetOf(type)}?id=${id}`);
}

export function createRegistration(type: RegistrationTabType): void {
  urlDispatcher.open(sheetOf(type));
}
