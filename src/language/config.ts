import { host } from "@host";
import { Subject } from "rxjs";

export type LangType = "en" | "zh" | "zh_mo";

/** Translations by the Chinese text on the screen. A text without an entry is shown as it is. */
const catalogues: Record<LangType, { translation: Record<string, string> }> = {
  zh: { translation: {} },
  zh_mo: { translation: { "¥": "MOP$", "￥": "MOP$" } },
  en: { translation: { "¥": "$", "￥": "$" } },
};

/** The language for each of a chain's currency types. */
export const LangTypeEnum: Readonly<Record<number, LangType | undefined>> = { 0: "zh", 1: "zh_mo", 2: "en" };

/** Emits when the language has changed; every component then renders again. */
export const LanguageObserver = new Subject<LangType>();

function translate(type: LangType, key: string): string {
  return catalogues[type].translation[key] ?? key;
}

export class KivI18Next {
  private langType: LangType = "zh";

  static t(key: string): string {
    return config.t(key);
  }

  t(key: string): string {
    return translate(this.langType, key);
  }

  getInstanceOfLangType(type: LangType): Pick<KivI18Next, "t"> {
    return { t: (key) => translate(type, key) };
  }

  /** A currency that has no language of its own changes nothing. */
  changeLangType(type: LangType | undefined): void {
    if (type === undefined || type === this.langType) return;
    this.langType = type;
    // hosts without language settings don't answer this call
    host.call("kivLanguageType", "setLanguageType", { languageType: type }).catchIgnore();
    LanguageObserver.next(type);
  }
}

const config = new KivI18Next();
export default config;
