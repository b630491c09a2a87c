import type { Bloc } from "@/bloc/bloc";
import { Colors } from "@/theme/colors";
import { KIVNavigator } from "../navigator/kiv-navigator";
import { isPage } from "../navigator/route-layers";
import { Toast } from "../toast/toast";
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
  /**
   * The page comes back only from under one with an address of its own: what else lies above it may be an editor of this
   * sheet, or its payment. Yet no second one opens: both would write the same draft or record.
   */
  protected override async comeBack(): Promise<boolean> {
    const routes = KIVNavigator.getAllRoutes().filter(({ passThrough }) => !passThrough);
    const place = routes.findIndex(({ _innerKey }) => _innerKey === this.routeKey);
    const above = routes[place - 1];
    if (above?.routeName && isPage(above) && (await super.comeBack())) return true;
    if (place > 0) void Toast.show("该单据已打开，返回即可查看");
    // a page that is just closing isn't there any more
    return place >= 0;
  }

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
