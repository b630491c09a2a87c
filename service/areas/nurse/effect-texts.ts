import { area, ok } from "../../http";
import { effectTexts as texts, treatmentSites } from "../../world/nurse/effect-texts";

/** Prepared texts for nurses to describe the effect of a treatment. */
export const effectTexts = () =>
  area()
    .get("/charge/execute-effect-templates", (c) =>
      ok(c, { templates: [{ chainId: c.var.session.clinic.chainId, ...texts }] }),
    )
    .get("/charge/execute-effect-templates/treatment-site/static-options", (c) =>
      ok(c, { treatmentSiteOption: treatmentSites }),
    );
