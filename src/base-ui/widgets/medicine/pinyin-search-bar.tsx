import type { ReactNode } from "react";
import { AlphabetKeyboardBuilder } from "../../keyboards/alphabet-keyboard";
import { KivToggleSystemKeyboardPanel } from "../../text-input/panels";
import { AppSearchBar, type AppSearchBarProps } from "../../views/app-search-bar";

const keyboard = new AlphabetKeyboardBuilder();

/** The app bar for pages that search goods by the initials of their pinyin. */
export const PinyinSearchBar = (props: AppSearchBarProps): ReactNode => (
  <AppSearchBar
    autoFocus
    customKeyboardBuilder={keyboard}
    customPanelBuilder={(input) => <KivToggleSystemKeyboardPanel textInput={input} />}
    {...props}
  />
);
