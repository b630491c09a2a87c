import { host } from "@host";

/** Usage statistics. Nothing is passed to the host until the employee has accepted the terms. */
class StatManager {
  private started = false;

  async init(): Promise<void> {
    this.started = true;
    await host.call("Statistics", "init");
  }

  send(method: string, args: object): void {
    if (this.started) host.call("Statistics", method, args).catchIgnore();
  }
}

export const statManager = new StatManager();

export const statBeginPage = (pageName: string): void => statManager.send("beginPage", { pageName });
export const statEndPage = (pageName: string): void => statManager.send("endPage", { pageName });
export const statEvent = (name: string, attributes?: { map?: Record<string, unknown> }): void =>
  statManager.send("event", { name, ...attributes });
