import type { Bloc } from "@/bloc/bloc";
import { Colors } from "@/theme/colors";
import { BaseBlocNetworkPage } from "./base-page";

interface SheetPageBloc extends Bloc<any> {
  requestLoad(): unknown;
  requestBack(): unknown;
}

/**
 * A page for a sheet or a payment, with a white tool bar. Its BLoC loads the data and decides whether the user may
 * leave.
 */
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
