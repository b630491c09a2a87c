import { host } from "@host";
import { fromJsonToDate, JsonMapper, JsonProperty } from "@/common-base-module/json-mapper";

export enum NotificationType {
  error = 1,
  maintenance = 2,
  /** only the medical insurance */
  social = 3,
}

export enum NotificationStatus {
  init = 0,
  /** out of service */
  error = 1,
  /** repaired */
  success = 2,
  /** withdrawn */
  reBack = 3,
  /** recovering */
  pending = 4,
}

/** An announcement of an outage. The service's operators publish it as a file outside the service. */
export class MaintenanceNoticeConfig {
  type?: NotificationType;
  status?: NotificationStatus;
  title?: string;
  content?: string;
  @JsonProperty({ fromJson: fromJsonToDate })
  startTime?: Date;
  /** when it is expected to be over */
  @JsonProperty({ fromJson: fromJsonToDate })
  endTime?: Date;
}

/**
 * Loads the announcement; undefined if there is none. Doesn't use the REST client, because the service may not be
 * reachable.
 */
export async function readAnnouncement(url: string): Promise<MaintenanceNoticeConfig | undefined> {
  const { ok, text } = await host.http({ method: "GET", url });
  return ok && text ? JsonMapper.deserialize(MaintenanceNoticeConfig, JSON.parse(text)) : undefined;
}
