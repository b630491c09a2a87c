/*
 * Fills a list with thousands of generated names for debugging. It opens empty; the button in the
 * tool bar makes the names and asks for a render, so the cost of filling the list falls at a
 * chosen moment and not on opening.
 */
import type { ReactNode } from "react";
import { KivListView } from "@/base-ui/list/kiv-list-view";
import { BasePage } from "@/base-ui/pages/base-page";
import { ToolBar, ToolBarButtonStyle1 } from "@/base-ui/tool-bar/tool-bar";
import { Colors } from "@/theme/colors";
import { VisitRow } from "./lists-section";

const rows = 5000;

/** A list with as many rows as a large clinic may have in a year. */
export class LongListPage extends BasePage {
  private names: string[] = [];

  override getAppBarTitle(): string {
    return "长列表";
  }

  private readonly load = (): void => {
    this.names = Array.from({ length: rows }, (_, index) => `患者${index + 1}`);
    // names is a plain field, not React state, so a change to it has to be followed by this
    // request.
    this.requestRender();
  };

  override renderContent(): ReactNode {
    return (
      <>
        <KivListView
          dataSource={this.names}
          renderRow={(name) => <VisitRow name={name} />}
          finished
          style={{ flex: 1, backgroundColor: Colors.white }}
        />
        <ToolBar>
          <ToolBarButtonStyle1 text={`载入${rows}行`} onClick={this.load} />
        </ToolBar>
      </>
    );
  }
}
