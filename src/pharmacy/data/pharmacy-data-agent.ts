import { KIVApiNetwork } from "@/net/kiv-api-network";

export class PharmacyDataAgent {
  /** The dispensing sheets of a visit, as sent. */
  static async queryDispensingListByPatientOrderId(patientOrderId: string): Promise<Record<string, any>[]> {
    const path = `pharmacy/dispensings/list/by-patient-order-id/${patientOrderId}`;
    return (await KIVApiNetwork.get<{ result?: Record<string, any>[] } | undefined>(path))?.result ?? [];
  }
}
