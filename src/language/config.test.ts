/*
 * Follows the shared translator through a switch to English, and checks that repeating the switch
 * or passing undefined sends no second notice and that texts without an entry stay unchanged.
 */
import { expect, test } from "vitest";
import config, { KivI18Next, LanguageObserver } from "./config";

test("a switch changes the currency sign everywhere and is announced once", () => {
  const notices: string[] = [];
  LanguageObserver.subscribe((type) => notices.push(type));
  expect(config.t("¥")).toBe("¥");

  config.changeLangType("en");
  config.changeLangType("en");
  config.changeLangType(undefined);
  expect(notices).toEqual(["en"]);
  expect(KivI18Next.t("¥")).toBe("$");
  expect(config.t("收费")).toBe("收费");
  expect(config.getInstanceOfLangType("zh").t("¥")).toBe("¥");
});
