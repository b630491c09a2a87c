import { RegionConst } from "../../../src/data/shebao/region-const";
import { area, body, ok, ServiceError } from "../../http";
import { diseasesNamed, searchDiseases } from "../../world/consultation/diseases";
import type { Clinic } from "../../world/people/people";

/** The medical insurance: how a clinic is connected to it, and the catalogue of diseases. */
export const insurance = () =>
  area()
    .get("/shebao/clinic/config", (c) => ok(c, configOf(c.var.session.clinic)))
    .get("/shebao/diseases/search", (c) => ok(c, { diagnosisInfos: searchDiseases(c.req.query("keyword")) }))
    .post("/shebao/diseases/query", async (c) => {
      const { diagnosisInfos } = await body(c);
      if (!Array.isArray(diagnosisInfos)) throw new ServiceError(400, "缺少诊断");
      return ok(c, { diagnosisInfos: diseasesNamed(diagnosisInfos.map((disease) => disease?.name)) });
    });

/** In the examples only the clinics of the chain are connected, not single clinics or the head office. */
function configOf({ clinicId, chainId, name }: Clinic) {
  if (clinicId === chainId) return { region: RegionConst.NATIONAL_DEFAULT };
  return {
    region: RegionConst.HANG_ZHOU,
    basicInfo: { hospitalCode: "H33010800001", hospitalName: name, isOpenElecSetlCertUpload: 1 },
  };
}
