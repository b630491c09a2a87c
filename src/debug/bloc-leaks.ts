import { debounceTime, distinctUntilChanged, filter, map } from "rxjs";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { Toast } from "@/base-ui/toast/toast";
import { type Bloc, sAllBloc } from "@/bloc/bloc";
import { URLProtocols } from "@/url-dispatcher/url-protocols";

/** The time after which a closed page has disposed its BLoCs. */
const settled = 1000;

let isWatching = false;

/** The BLoCs that no page uses any more, but that weren't disposed. */
const leakedBlocs = (): Bloc[] => [...sAllBloc].filter((bloc) => !bloc.isObserved);

export const leakedNames = (): string =>
  leakedBlocs()
    .map((bloc) => bloc.constructor.name)
    .join("、");

function onlyHomeIsOpen(): boolean {
  // messages above the page don't count as routes
  const [top, ...below] = KIVNavigator.getAllRoutes().filter((route) => !route.passThrough);
  return below.length === 0 && top?.routeName === URLProtocols.KIVURL_HOME;
}

/** Starts to check for leaks. Whenever the home page appears, it shows the names of BLoCs that weren't disposed. */
export function watchForLeaks(): void {
  if (isWatching) return;
  isWatching = true;
  KIVNavigator.routesObserver
    .pipe(debounceTime(settled), map(onlyHomeIsOpen), distinctUntilChanged(), filter(Boolean), map(leakedNames))
    .subscribe((names) => names && Toast.show(`${names}泄漏`, { warning: true }));
}
