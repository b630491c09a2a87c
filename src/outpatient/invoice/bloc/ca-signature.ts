/*
 * Opens the signature page with what the service knows of the doctor, and turns the answer into a
 * yes or no for the caller. Both requests are allowed to fail: a missing status counts as no right
 * to sign, and a missing agreement makes the page show it.
 */
import { DialogIndex } from "@/base-ui/dialog/confirm-dialog";
import { loadToOpen } from "@/base-ui/toast/load-to-open";
import { ClinicAgent } from "@/user-center/clinic-agent";
import { userCenter } from "@/user-center/user-center";
import type { OutpatientInvoiceDetail } from "../../data/consultation-sheet";
import { sheetPages as pages } from "./sheet-pages";

/** Asks the doctor whether to sign the prescriptions electronically. False if the doctor cancels. */
export async function confirmSignature(sheet: OutpatientInvoiceDetail): Promise<boolean> {
  const doctorId = sheet.consultationSheet?.doctorId ?? sheet.doctorId ?? "";
  const loaded = await loadToOpen(() =>
    Promise.all([
      ClinicAgent.getOnlineDoctorStatus(doctorId).catchIgnore(),
      ClinicAgent.getIsCaSignatureRead(doctorId).catchIgnore(),
    ]),
  );
  // If loading gave nothing, the page isn't opened and the caller gets the same false as after a
  // cancel.
  if (!loaded) return false;
  const [status, agreement] = loaded;
  const answer = await pages.confirmSignature({
    detailData: sheet,
    prescriptionUseCa: !!status?.canPrescriptionUseCa,
    needShowAgreementPage: !agreement,
    isOwnVisit: doctorId === userCenter.employee?.id,
    // The page itself decides when to switch the doctor's setting; here it only gets the means to
    // do so.
    modifyCaStatus: (useCa) => ClinicAgent.updateOnlineDoctorElectronicSignature(doctorId, useCa),
  });
  return answer === DialogIndex.positive;
}
