import { keptForClinic } from "@/base-business/clinic-cache";
import { KIVError } from "@/common-base-module/errors";
import { SupervisionSccaDoctorCaInfoRsp } from "@/data/doctor-certificate";
import { PrescriptionFormLogisticsTraceRsp } from "@/data/patient/logistics-trace";
import { ApiMixService } from "@/data/settings/api-mix-service";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import { ClinicEmployeesInfo } from "../employee-profile";
import { ExaminationInfo } from "../examination-report";
import { type AntimicrobialDrugConfig, GetAntimicrobialDrugConfigRsp } from "../medicine/antimicrobial-drugs";
import { OnlineConsultationAgent } from "../online/online-consultation-agent";

/** Settings of the outpatient area, each 0 or 1. */
export interface OutpatientUsageConfig {
  infusion?: number;
  nebulizer?: number;
  /** doctors may see patients who weren't registered */
  quickDiagnosis?: number;
  chinesePrescriptionSupportMix?: number;
}

const defaultUsageConfig = { infusion: 0, nebulizer: 1, quickDiagnosis: 1, chinesePrescriptionSupportMix: 1 };

/** Requests for what a doctor needs besides the sheet: settings, colleagues and reports. */
export class OutpatientReferenceAgent extends OnlineConsultationAgent {
  /** Answers defaults if the settings can't be loaded, and undefined if the clinic has none. */
  static async getUsageConfig(cache = true): Promise<OutpatientUsageConfig | undefined> {
    try {
      return await keptForClinic("outpatientUsageConfig", cache, async () => {
        const key = "clinicBasic.outpatient.settings";
        const reply = await ApiMixService.getProperty<{ settings?: OutpatientUsageConfig }>("clinic", "", key);
        if (!reply) throw new KIVError("门诊设置读取失败");
        return reply.settings;
      });
    } catch {
      return { ...defaultUsageConfig };
    }
  }

  /** Undefined if it can't be loaded. */
  static async getAntimicrobialDrugConfig(cache = true): Promise<AntimicrobialDrugConfig | undefined> {
    return keptForClinic("antimicrobialDrugConfig", cache, async () => {
      const key = "antimicrobialDrugManagement";
      return (await ApiMixService.getProperty("clinic", "", key, GetAntimicrobialDrugConfigRsp))?.[key];
    }).catchIgnore();
  }

  static getClinicEmployeesList(employeeId: string): Promise<ClinicEmployeesInfo | undefined> {
    return KIVApiNetwork.get(`clinics/employees/${employeeId}`, { clazz: ClinicEmployeesInfo });
  }

  /** The doctor's certificate from the regulator's platform. */
  static getSupervisionSccaDoctorCaInfo(
    doctorId: string,
    /** 1: only a valid one */
    isValid = 1,
  ): Promise<SupervisionSccaDoctorCaInfoRsp | undefined> {
    return KIVApiNetwork.get("supervision/scca/doctor-ca-info", {
      queryParameters: { doctorId, isValid },
      clazz: SupervisionSccaDoctorCaInfoRsp,
    });
  }

  static queryExaminations(examinationSheetId: string): Promise<ExaminationInfo | undefined> {
    return KIVApiNetwork.get(`examinations/${examinationSheetId}`, { clazz: ExaminationInfo });
  }

  /** The version of a report, which tells which of its members to read. */
  static fetchExaminationReportVersion(examinationSheetId: string): Promise<{ examinationVersion?: number }> {
    return KIVApiNetwork.get(`examinations/report-version/${examinationSheetId}`);
  }

  static async getPrescriptionFormLogisticsTrace(
    formId?: string,
  ): Promise<PrescriptionFormLogisticsTraceRsp | undefined> {
    if (!formId) return undefined;
    const path = `outpatients/prescription/form/${formId}/logistics-trace/`;
    return KIVApiNetwork.get(path, { clazz: PrescriptionFormLogisticsTraceRsp });
  }
}
