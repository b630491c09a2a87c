import type { ReactNode } from "react";
import { BasePage } from "@/base-ui/pages/base-page";
import { Bloc } from "@/bloc/bloc";

// Creates faults, to test whether they are reported.

export class TestLeakBloc extends Bloc<string> {
  override initialState(): string {
    return "";
  }
}

export class DebugRenderExceptionPage extends BasePage {
  override getAppBarTitle(): string {
    return "Debug";
  }

  override renderContent(): ReactNode {
    throw new Error("This page always fails");
  }
}
