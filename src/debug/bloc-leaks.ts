import { debounceTime, distinctUntilChanged, filter, map } from "rxjs";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { Toast } from "@/base-ui/toast/toast";
import { type Bloc, sAllBloc } from "@/bloc/bloc";
import { URLProtocols } from "@/url-dispatcher/url-protocols";

/** Pages on their way out still show their BLoCs. */
const settled = 1000;

let isWatching = false;

/** The BLoCs that no page shows any more, and that nobody has disposed. */
const leakedBlocs = (): Bloc[] => [...sAllBloc].filter((bloc) => !bloc.isObserved);

export const leakedNames = (): string =>
  leakedBlocs()
    .map((bloc) => bloc.constructor.name)
    .join("、");

function onlyHomeIsOpen(): boolean {
  // a message over the page doesn't count
  const [top, ...below] = KIVNavigator.getAllRoutes().filter((route) => !route.passThrough);
  return below.length === 0 && top?.routeName === URLProtocols.KIVURL_HOME;
}

/** From now on the home page names what other pages have left behind, each time it shows again. */
export function watchForLeaks(): void {
  if (isWatching) return;
  isWatching = true;
  KIVNavigator.routesObserver
    .pipe(debounceTime(settled), map(onlyHomeIsOpen), distinctUntilChanged(), filter(Boolean), map(leakedNames))
    .subscribe((names) => names && Toast.show(`${names}泄漏`, { warning: true }));
}
