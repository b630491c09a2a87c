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

/** Switches of the outpatient area, each 0 or 1. */
export interface OutpatientUsageConfig {
  infusion?: number;
  nebulizer?: number;
  /** a doctor may see a patient who was not registered */
  quickDiagnosis?: number;
  chinesePrescriptionSupportMix?: number;
}

const defaultUsageConfig = { infusion: 0, nebulizer: 1, quickDiagnosis: 1, chinesePrescriptionSupportMix: 1 };

/** What a doctor looks up beside the sheet: settings, colleagues and reports. */
export class OutpatientReferenceAgent extends OnlineConsultationAgent {
  /** The defaults, while the settings can't be read; nothing for a clinic that has none. */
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

  /** Nothing while it can't be read. */
  static async getAntimicrobialDrugConfig(cache = true): Promise<AntimicrobialDrugConfig | undefined> {
    return keptForClinic("antimicrobialDrugConfig", cache, async () => {
      const key = "antimicrobialDrugManagement";
      return (await ApiMixService.getProperty("clinic", "", key, GetAntimicrobialDrugConfigRsp))?.[key];
    }).catchIgnore();
  }

  static getClinicEmployeesList(employeeId: string): Promise<ClinicEmployeesInfo | undefined> {
    return KIVApiNetwork.get(`clinics/employees/${employeeId}`, { clazz: ClinicEmployeesInfo });
  }

  /** The doctor's certificate on the regulator's platform. */
  static getSupervisionSccaDoctorCaInfo(
    doctorId: string,
    /** 1: only one that is in force */
    isValid = 1,
  ): Promise<SupervisionSccaDoctorCaInfoRsp | undefined> {
    return KIVApiNetwork.get("supervision/scca/doctor-ca-info", {
      queryParameters: { doctorId, isValid },
      clazz: SupervisionSccaDoctorCaInfoRsp,
    });
  }

  static queryExaminations(examinationSheetId: string): Promise<ExaminationInfo | undefined> {
    return KIVApiNetwork.get(`examinations/${examinationSheetId}`, { clazz: ExaminationInfo, clearNulls: true });
  }

  /** Tells by which form the report is to be read. */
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
