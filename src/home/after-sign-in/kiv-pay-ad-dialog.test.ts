/*
 * Checks when offerPayChannel shows the advert. The spy replaces KivOverlay.show, so calls are
 * counted and no overlay appears.
 */
import { signInAs, signOut } from "@testing/sign-in";
import { resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { KivOverlay } from "@/base-ui/navigator/kiv-overlay";
import { KivPayAdDialog, offerPayChannel } from "./kiv-pay-ad-dialog";

const show = vi.spyOn(KivOverlay, "show").mockReturnValue();
const offered = async () => {
  // Forgets the calls of earlier offers, so the result tells of this one alone.
  show.mockClear();
  await offerPayChannel();
  return show.mock.calls.length > 0;
};

beforeEach(resetHost);
afterEach(signOut);

test("managers of clinics without a merchant account see the advert until they answer it", async () => {
  await signInAs("manager");
  expect(await offered()).toBe(false);
  await signInAs("dentist");
  expect(await offered()).toBe(true);
  expect(await offered()).toBe(true);
  // Works without mounting, because the handler uses only the preferences and the overlay.
  new KivPayAdDialog({}).handleClickCancel();
  expect(await offered()).toBe(false);
  await signOut();
  await signInAs("dentist");
  expect(await offered()).toBe(false);
});
