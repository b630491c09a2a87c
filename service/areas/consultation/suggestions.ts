/*
 * Completes what is being typed from the dictionaries, or finds a medicine's packages by bar code,
 * and replies one page at a time.
 */
import { area, type Json, ok, page, requireMembers } from "../../http";
import { marketMedicines, searchTerms } from "../../world/clinic/dictionaries";

/** Completions for texts that are being typed, and the package sizes of medicines. */
export function suggestions() {
  return area().get("/suggest/search", (c) => {
    requireMembers(c.req.query(), "client");
    const { client = "", keyword, key_word: code, cadn, tradeName } = c.req.query();
    // For bar codes, the code must match exactly, and the names narrow the result only if they are
    // sent. Every other client value is passed to the search for terms.
    const found: Json[] =
      client === "medicine-code"
        ? marketMedicines.filter(
            (medicine) =>
              medicine.medicineBarCode === code &&
              (!cadn || medicine.medicineCadn === cadn) &&
              (!tradeName || medicine.medicineTradeName === tradeName),
          )
        : searchTerms(client, keyword);
    const { items: hits, ...range } = page(c, found, 10);
    return ok(c, { ...range, hits });
  });
}
