import { host } from "@host";
import { Subject } from "rxjs";

export type LangType = "en" | "zh" | "zh_mo";

/** Keys are the screens' Chinese texts; one without an entry stands for itself. */
const catalogues: Record<LangType, { translation: Record<string, string> }> = {
  zh: { translation: {} },
  zh_mo: { translation: { "¥": "MOP$", "￥": "MOP$" } },
  en: { translation: { "¥": "$", "￥": "$" } },
};

/** A chain's currency type and the language that comes with it. */
export const LangTypeEnum: Readonly<Record<number, LangType | undefined>> = { 0: "zh", 1: "zh_mo", 2: "en" };

/** Announces each change of the language in force; every component renders again. */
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

  /** A currency without a language of its own leaves the language as it is. */
  changeLangType(type: LangType | undefined): void {
    if (type === undefined || type === this.langType) return;
    this.langType = type;
    // a host that keeps no language of its own need not answer
    host.call("kivLanguageType", "setLanguageType", { languageType: type }).catchIgnore();
    LanguageObserver.next(type);
  }
}

const config = new KivI18Next();
export default config;
