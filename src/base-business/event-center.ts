import { Subject, type Subscription } from "rxjs";

/** The application came to the front. */
export class AppShowEvent {}
/** The navigator holds its first route. */
export class NavigatorReadyEvent {}
export class HomePageFirstShowEvent {}
export class DeviceLoginSuccess {}
/** The service couldn't be reached. */
export class DeviceLoginFailure {}

/** Application-wide events. Each is an instance of its class, by which subscribers recognise it. */
class EventCenter {
  private readonly events = new Subject<object>();

  post(event: object): void {
    this.events.next(event);
  }

  subscribe(listener: (event: object) => void): Subscription {
    return this.events.subscribe(listener);
  }
}

export const eventCenter = new EventCenter();
