/*
 * Runs keepTemplate for a doctor and for a director with a post that reaches the test host but
 * whose answer is lost. The loop keeps two templates of one name with unit counts 1 and 2, and
 * each call must still answer true. Afterwards the personal catalogue is read back to count what
 * was stored.
 */
import { signInAs, signOut } from "@testing/sign-in";
import { resetHost } from "@testing/toolkit";
import { afterEach, expect, test, vi } from "vitest";
import { SureRequest } from "@/base-ui/toast/sure-request";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import {
  OutpatientTemplateType,
  PrescriptionTemplate,
  PrescriptionTemplateCategory,
} from "../data/prescription/prescription-templates";
import { keepTemplate } from "./keep-template";
import { templateCatalogue } from "./template-catalogue";

vi.mock("@/base-ui/toast/loading-dialog", () => import("@testing/unseen-loading-dialog"));

afterEach(signOut);

test.each(["doctor", "director"] as const)("a %s's template whose reply got lost is stored once", async (member) => {
  resetHost();
  await signInAs(member);
  const { post } = KIVApiNetwork;
  // The real post is taken before the spy replaces it, so the host gets the request before the
  // caller sees an error. The mock is used up by one call, so each pass sets it again.
  const losesReply = () =>
    vi.spyOn(KIVApiNetwork, "post").mockImplementationOnce(async (path, options) => {
      await post.call(KIVApiNetwork, path, options);
      throw new Error("offline");
    });
  const templateOf = (unitCount: number) =>
    JsonMapper.deserialize(PrescriptionTemplate, {
      name: "咽炎",
      effect: "",
      detail: {
        prescriptionWesternForms: [
          { prescriptionFormItems: [{ medicineCadn: "阿莫西林胶囊", unit: "盒", unitCount }] },
        ],
      },
    });
  const place = {
    type: OutpatientTemplateType.prescription,
    category: PrescriptionTemplateCategory.personal,
  };
  // a template with the same name but other orders is a different one
  for (const unitCount of [1, 2]) {
    losesReply();
    expect(await keepTemplate(new SureRequest(), templateOf(unitCount), place)).toBe(true);
  }
  const stored = await templateCatalogue(place.type).list(place.category);
  // One entry for each unit count. A template posted again after its lost reply would raise the
  // number.
  expect(stored.filter(({ name }) => name === "咽炎")).toHaveLength(2);
});
