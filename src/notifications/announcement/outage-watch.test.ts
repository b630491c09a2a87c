/*
 * Runs the outage watch against a faked HTTP host and checks whether the shutdown page would open.
 * `publish` sets the shared `announced`, which the fake server reads anew for each request, so a
 * test can change the file while the watch runs. `show` is a spy for the whole module, so no page
 * is drawn. The hooks restore the host's settings and end the watch between tests.
 */
import { answerHttp, device, emitHostEvent, resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import { watchForOutage } from "./outage-watch";
import { NotificationStatus, NotificationType } from "./service-announcement";
import { ShutdownAnnouncementPage } from "./shutdown-announcement-page";

const url = "https://status.example/clinic.json";
const { error, maintenance, social } = NotificationType;
const { pending, success, reBack } = NotificationStatus;
let announced: { status: number; text: string };
let watch: ReturnType<typeof watchForOutage>;
const show = vi.spyOn(ShutdownAnnouncementPage, "show").mockResolvedValue(undefined);

beforeEach(() => {
  resetHost();
  device.settings.announcementUrl = url;
  answerHttp((request) => {
    // The REST client gets 503 here, which makes the service look gone while the announcement
    // stays readable.
    if (request.url !== url) return { ok: false, status: 503 };
    return { ok: announced.status === 200, ...announced };
  });
});
afterEach(() => {
  watch?.unsubscribe();
  delete device.settings.announcementUrl;
  // Empties the recorded calls but keeps the mocked result, which is set once for the module.
  show.mockClear();
});

/**
 * A string is sent as it is, so that a test can publish something that isn't JSON.
 */
const publish = (config: unknown, status = 200) => {
  announced = { status, text: typeof config === "string" ? config : JSON.stringify(config) };
};
/**
 * Where nothing is expected to happen there is nothing to poll for, so the test waits a fixed 20
 * ms.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve, 20));

test.each([
  [{ type: error, status: NotificationStatus.error }, true],
  [{ type: maintenance, status: pending }, true],
  [{ title: "服务故障" }, true],
  [{ type: maintenance, status: success }, false],
  [{ type: error, status: reBack }, false],
  [{ type: social, status: NotificationStatus.error }, false],
])("the announcement %j stops the client: %s", async (config, stops) => {
  publish(config);
  watch = watchForOutage();
  await (stops ? vi.waitFor(() => expect(show).toHaveBeenCalled()) : settled());
  // Comparing the whole list also proves that the page was opened once and with this address.
  expect(show.mock.calls).toEqual(stops ? [[{ url }]] : []);
});

test("the file is read again when the client returns, and when the service is gone", async () => {
  // With 404 `ok` is false, so `readAnnouncement` answers undefined without parsing the text.
  publish({ error: "no such file" }, 404);
  watch = watchForOutage();
  // The watch drops triggers that come while a read is running, so this read has to end before the
  // next trigger.
  await settled();
  // Status 200 with a text that `JSON.parse` rejects. The error has to stay inside this one read,
  // otherwise the subscription would end and the last step would fail.
  publish("<html>");
  emitHostEvent("appEnterForeground");
  await settled();
  expect(show).not.toHaveBeenCalled();

  publish({ type: error });
  // The call fails with 503, and that failure makes the watch read the file. The missing status
  // counts as an error, so the page opens.
  await KIVApiNetwork.get("usercenter/list-clinic").catchIgnore();
  await vi.waitFor(() => expect(show).toHaveBeenCalledOnce());
});
