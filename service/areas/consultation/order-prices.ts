/*
 * Prices a sheet as it stands in the editor, whether or not it has been saved. What is known of a
 * saved consultation only adds its charge sheet and tells whether registration was paid.
 */
import { area, body, ok, requireMembers } from "../../http";
import { pricedSheet } from "../../world/consultation/consultation-prices";
import { Consultations } from "../../world/consultation/consultations";
import { Catalogue } from "../../world/goods/goods";
import type { World } from "../../world/world";
import { ConsultationRecords, visitMembers } from "./consultation-records";

/** What a consultation's orders cost. Cashiers ask too: they write a sale's herbs in the doctors' editor. */
export function orderPrices(world: World) {
  const records = new ConsultationRecords(world);
  return area().post("/outpatients/calculate/sheet", async (c) => {
    const sheet = await body(c);
    requireMembers(sheet, "clinicId");
    const { clinic } = c.var.session;
    const { clinicId, chainId } = clinic;
    // For a sheet that isn't found, both values stay undefined and it is priced as a new one.
    const { chargeSheetId, sheet: known } = world.store(Consultations).find(chainId, sheet.id) ?? {};
    // The fee must be zeroed before pricing. The comparison with undefined makes a paid fee of 0
    // count as paid, too.
    if (known?.registration?.paidFee !== undefined) sheet.registrationFee = 0;
    const priced = pricedSheet(world.store(Catalogue), clinic, sheet);
    return ok(c, records.priced(clinicId, priced, chargeSheetId, visitMembers));
  });
}
