import type { Bloc } from "@/bloc/bloc";
import { Colors } from "@/theme/colors";
import { BaseBlocNetworkPage } from "./base-page";

interface SheetPageBloc extends Bloc<any> {
  requestLoad(): unknown;
  requestBack(): unknown;
}

/** A sheet or a payment above a white tool bar. Its BLoC loads it, and decides whether it may be left. */
export abstract class BaseSheetPage<B extends SheetPageBloc, P> extends BaseBlocNetworkPage<B, P> {
  override getBottomSafeAreaColor(): string {
    return Colors.white;
  }
  override reloadData(): void {
    this.bloc.requestLoad();
  }
  override onBackClick(): void {
    this.bloc.requestBack();
  }
}
