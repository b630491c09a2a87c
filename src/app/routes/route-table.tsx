/*
 * Binds URL paths to the pages that they open. The decorators run when this module is loaded, so
 * it has to be imported before a URL is dispatched. A handler takes the values it needs out of the
 * URL, turns them into props and answers an element; it doesn't navigate itself. Most handlers
 * give `latePage` a function that imports the module, the name of the page in it, the props and a
 * key. The handlers hold no state between URLs.
 */
import type { ReactElement } from "react";
import { UniqueKey } from "@/base-ui/navigator/route";
import { latePage } from "@/base-ui/pages/late-page";
import { ChargeKivUrlUtils } from "@/charge/tab/charge-kiv-url-utils";
import { HomeTabPage } from "@/home/home-tab/home-tab-page";
import { therapySheetPage } from "@/registration/therapy/therapy-sheet-of-clinic";
import { URLProtocols } from "@/url-dispatcher/url-protocols";
import { Route } from "@/url-dispatcher/url-router";
import { UrlUtils } from "@/url-dispatcher/url-utils";
import { JumpLinkPage } from "./jump-link-page";

// The routes of all URLs. Pages are only loaded when they are first opened, except the home page. Pages with a new key
// for each URL can be open several times.

/** The address to open once somebody is signed in, or has chosen a clinic. */
const jumpUrlOf = (action: string) => UrlUtils.textOf(action, "jumpUrl");

/** The day in a URL, as "yyyy-MM-dd"; a time after it is ignored. Undefined if there is none. */
function dayOf(action: string, name = "date"): Date | undefined {
  // A text with a time but no offset is read as local time, while a date alone would be read as
  // UTC and could fall on the day before. From "yyyy-MM-dd 14:30" the first 10 characters are
  // kept, which gives local midnight.
  const date = new Date(`${UrlUtils.getUrlParams(action).get(name)?.slice(0, 10)}T00:00`);
  // A missing parameter leaves the text "undefinedT00:00", so it ends as an invalid date just like
  // an unreadable one, and both give undefined.
  return Number.isNaN(date.getTime()) ? undefined : date;
}

@Route({ path: URLProtocols.OUTPATIENT_TAB })
export class OutpatientTabRoute {
  handleUrl(_action: string): ReactElement {
    return latePage(() => import("@/outpatient/queue/outpatient-tab-page"), "OutpatientTabPage", {}, UniqueKey());
  }
}

@Route({ path: URLProtocols.OUTPATIENT_NETSHEET })
@Route({ path: URLProtocols.OUTPATIENT_NET_OUTPATIENT })
export class OutpatientNetSheetRoute {
  handleUrl(action: string): ReactElement {
    const load = () => import("@/outpatient/chat/consultation/outpatient-chat-page");
    // The page gets the whole URL, not single values, so it can tell the two paths apart and has
    // to read the parameters itself.
    return latePage(load, "OutpatientChatPage", { params: action }, UniqueKey());
  }
}

@Route({ path: URLProtocols.REVISIT_TAB })
export class RevisitTabRoute {
  handleUrl(_action: string): ReactElement {
    return latePage(() => import("@/patients/revisit/revisit-tab-page"), "RevisitTabPage", {}, UniqueKey());
  }
}

@Route({ path: URLProtocols.REVISIT_SHEET })
export class RevisitInvoiceRoute {
  handleUrl(action: string): ReactElement {
    // A URL without an id gives an empty text, so the page's `id` is a string in either case.
    const id = UrlUtils.getUrlParams(action).get("id") ?? "";
    return latePage(() => import("@/patients/revisit/revisit-invoice-page"), "RevisitInvoicePage", { id }, UniqueKey());
  }
}

@Route({ path: URLProtocols.OUTPATIENT_SHEET })
@Route({ path: URLProtocols.OUTPATIENT_QUICKLY_ })
export class OutpatientInvoiceRoute {
  handleUrl(action: string): ReactElement {
    const params = UrlUtils.getUrlParams(action);
    // Unlike in the revisit sheet, a missing id isn't replaced by an empty text, so the page can
    // tell it from one that was given.
    const props = { outpatientId: params.get("id"), draftId: params.get("draftId") };
    const load = () => import("@/outpatient/invoice/page/outpatient-invoice-page");
    return latePage(load, "OutpatientInvoicePage", props, UniqueKey());
  }
}

@Route({ path: URLProtocols.CHARGE_TAB })
export class ChargeTabRoute {
  handleUrl(_action: string): ReactElement {
    return latePage(() => import("@/charge/tab/charge-tab-page"), "ChargeTabPage", {}, UniqueKey());
  }
}

@Route({ path: URLProtocols.CHARGE_SHEET })
export class ChargeSheetRoute {
  handleUrl(action: string): ReactElement {
    return ChargeKivUrlUtils.actionToPage(action);
  }
}

@Route({ path: URLProtocols.KIVURL_HOME })
export class HomeTabPageRoute {
  handleUrl(_action: string): ReactElement {
    // This page is imported together with the routes, so it is rendered directly and takes its key
    // as an attribute.
    return <HomeTabPage key={UniqueKey()} />;
  }
}

@Route({ path: URLProtocols.CLINIC_CHANGE })
export class ClinicChangeRoute {
  handleUrl(action: string): ReactElement {
    const props = { jumpUrl: jumpUrlOf(action) };
    return latePage(() => import("@/home/clinic-change/clinic-change-page"), "ClinicChangePage", props, UniqueKey());
  }
}

@Route({ path: URLProtocols.INVENTORY_DASHBOARD })
export class InventoryDashboardPageRoute {
  handleUrl(): ReactElement {
    return latePage(() => import("@/inventory/home/inventory-tab-page"), "InventoryTabPage", {}, UniqueKey());
  }
}

@Route({ path: URLProtocols.INVENTORY_CHECK_LIST })
export class InventoryCheckListPageRoute {
  handleUrl(): ReactElement {
    const load = () => import("@/inventory/inventory-check/list/inventory-check-list-page");
    return latePage(load, "InventoryCheckListPage", {}, UniqueKey());
  }
}

@Route({ path: URLProtocols.INVENTORY_TRANS_LIST })
export class InventoryTransListPageRoute {
  handleUrl(action: string): ReactElement {
    // `Number` gives NaN for unreadable text and 0 for an empty one, and `||` turns both into
    // undefined. So "2" becomes 2, while "0", "abc" and a missing type all mean that no type is
    // given.
    const props = { type: Number(UrlUtils.getUrlParams(action).get("type")) || undefined };
    const load = () => import("@/inventory/inventory-trans/list/inventory-trans-list-page");
    return latePage(load, "InventoryTransListPage", props, UniqueKey());
  }
}

@Route({ path: URLProtocols.INVENTORY_IN_LIST })
export class InventoryInListPageRoute {
  handleUrl(action: string): ReactElement {
    const load = () => import("@/inventory/inventory-in/list/inventory-in-list-page");
    // The parameter is called `no` in the URL but `pharmacyNo` in the page's props; the out and
    // reception lists keep the name `no`.
    return latePage(load, "InventoryInListPage", { pharmacyNo: UrlUtils.getUrlParams(action).get("no") }, UniqueKey());
  }
}

@Route({ path: URLProtocols.INVENTORY_IN_DETAIL })
export class InventoryInDetailRoute {
  handleUrl(action: string): ReactElement {
    const orderId = UrlUtils.getUrlParams(action).get("orderId") ?? "";
    const load = () => import("@/inventory/inventory-in/detail/inventory-in-detail-invoice-page");
    return latePage(load, "InventoryInDetailInvoicePage", { orderId }, UniqueKey());
  }
}

@Route({ path: URLProtocols.INVENTORY_OUT_LIST })
export class InventoryOutListPageRoute {
  handleUrl(action: string): ReactElement {
    const params = UrlUtils.getUrlParams(action);
    // Only `type` is converted, with 0 and unreadable text ending as undefined. `no` stays text,
    // so leading zeros as in "007" survive.
    const props = { type: Number(params.get("type")) || undefined, no: params.get("no") };
    const load = () => import("@/inventory/inventory-out/list/inventory-out-list-page");
    return latePage(load, "InventoryOutListPage", props, UniqueKey());
  }
}

@Route({ path: URLProtocols.INVENTORY_RECEPTION_LIST })
export class InventoryReceptionListPageRoute {
  handleUrl(action: string): ReactElement {
    const load = () => import("@/inventory/inventory-reception/list/inventory-reception-list-page");
    return latePage(load, "InventoryReceptionListPage", { no: UrlUtils.getUrlParams(action).get("no") }, UniqueKey());
  }
}

@Route({ path: URLProtocols.LOGIN })
export class LoginPageRoute {
  handleUrl(action: string): ReactElement {
    const props = { jumpUrl: jumpUrlOf(action) };
    return latePage(() => import("@/login/login-page"), "LoginPage", props, UniqueKey());
  }
}

@Route({ path: URLProtocols.NURSE_STATION_EXECUTION_DETAIL })
export class NurseStationExecutionDetailRoute {
  handleUrl(action: string): ReactElement {
    const orderId = UrlUtils.getUrlParams(action).get("orderId") ?? "";
    const load = () => import("@/nurse-station/execute-sheet/execute-invoice-page");
    return latePage(load, "ExecuteInvoicePage", { orderId }, UniqueKey());
  }
}

@Route({ path: URLProtocols.NURSE_STATION_TAB })
export class ExecuteTabPageRoute {
  handleUrl(): ReactElement {
    return latePage(() => import("@/nurse-station/tab/execute-tab-page"), "ExecuteTabPage", {}, UniqueKey());
  }
}

@Route({ path: URLProtocols.PHARMACY_TAB })
export class PharmacyListRoute {
  handleUrl(_action: string): ReactElement {
    return latePage(() => import("@/pharmacy/tab/pharmacy-tab-page"), "PharmacyTabPage", {}, UniqueKey());
  }
}

@Route({ path: URLProtocols.DRUG_INVOICE })
export class PharmacyDrugInvoiceRoute {
  handleUrl(action: string): ReactElement {
    const chargeId = UrlUtils.getUrlParams(action).get("chargeId") ?? "";
    return latePage(() => import("@/pharmacy/sheet/drug-invoice-page"), "DrugInvoicePage", { chargeId }, UniqueKey());
  }
}

@Route({ path: URLProtocols.REGISTRATION_TAB })
export class RegistrationTabRoute {
  /** Links in messages contain the doctor whose appointments they are about. */
  handleUrl(action: string): ReactElement {
    const params = UrlUtils.getUrlParams(action);
    // Values are compared with "1" and not just tested for presence, so `tab=2` or a missing tab
    // opens tab 0, and `kanban=0` or `kanban=true` gives false. `day` comes from `startTime`, cut
    // to its date, so an appointment at 14:30 selects its day and not its hour. Without a readable
    // time it is undefined.
    const props = {
      tab: params.get("tab") === "1" ? 1 : 0,
      doctorId: params.get("doctorId"),
      day: dayOf(action, "startTime"),
      kanban: params.get("kanban") === "1",
    };
    return latePage(() => import("@/registration/tab/dentistry-tab-page"), "DentistryTabPage", props, UniqueKey());
  }
}

@Route({ path: URLProtocols.REGISTRATION_DETAIL })
export class RegistrationInvoicePageRoute {
  /** Without an id a new registration. */
  handleUrl(action: string): ReactElement {
    const params = UrlUtils.getUrlParams(action);
    const props = { id: params.get("id"), doctorId: params.get("doctorId") };
    const load = () => import("@/registration/sheet/dentistry-invoice-page");
    return latePage(load, "DentistryInvoicePage", props, UniqueKey());
  }
}

@Route({ path: URLProtocols.APPOINTMENT_DETAIL })
export class AppointmentInvoicePageRoute {
  /** Without an id a new appointment. */
  handleUrl(action: string): ReactElement {
    return therapySheetPage({ id: UrlUtils.getUrlParams(action).get("id") }, UniqueKey());
  }
}

@Route({ path: URLProtocols.STAT })
export class StatisticsPageRoute {
  handleUrl(_action: string): ReactElement {
    return latePage(() => import("@/statistics/page/statistics-page"), "StatisticsPage", {}, UniqueKey());
  }
}

@Route({ path: URLProtocols.STAT_SUMMARY })
export class StatisticsSummaryPageRoute {
  handleUrl(_action: string): ReactElement {
    return latePage(
      () => import("@/statistics/page/statistics-summary-page"),
      "StatisticsSummaryPage",
      {},
      UniqueKey(),
    );
  }
}

@Route({ path: URLProtocols.STAT_PERFORMANCE })
export class PerformanceStatPageRoute {
  handleUrl(action: string): ReactElement {
    // `type` stays text here, while the inventory lists convert theirs to a number. The day is
    // undefined if `date` is missing or unreadable.
    const props = { type: UrlUtils.getUrlParams(action).get("type"), date: dayOf(action) };
    const load = () => import("@/statistics/performance/performance-stat-page");
    return latePage(load, "PerformanceStatPage", props, UniqueKey());
  }
}

@Route({ path: URLProtocols.STAT_CLINIC_PERFORMANCE })
export class StatManagerClinicSummaryPageRoute {
  handleUrl(action: string): ReactElement {
    const load = () => import("@/statistics/clinic-summary/stat-manager-clinic-summary-page");
    return latePage(load, "StatManagerClinicSummaryPage", { date: dayOf(action) }, UniqueKey());
  }
}

@Route({ path: URLProtocols.ORDER_CLOUD })
export class OrderCloudPageRoute {
  handleUrl(action: string): ReactElement {
    const load = () => import("@/statistics/order-cloud/order-cloud-page");
    return latePage(load, "OrderCloudPage", { date: dayOf(action) }, UniqueKey());
  }
}

@Route({ path: URLProtocols.SHEBAO_SETTLEMENT })
export class ShebaoSettlementRoute {
  handleUrl(_action: string): ReactElement {
    const load = () => import("@/statistics/settlement/shebao-settlement-list");
    return latePage(load, "ShebaoSettlementList", {}, UniqueKey());
  }
}

@Route({ path: URLProtocols.CMS })
export class CmsRoute {
  handleUrl(action: string): ReactElement {
    const props = { id: UrlUtils.getUrlParams(action).get("id") };
    // No key is passed, so this element isn't marked as distinct from the one that another CMS
    // link gives.
    return latePage(() => import("@/notifications/cms-page"), "CmsPage", props);
  }
}

@Route({ path: URLProtocols.KIV_DEBUG_LOG })
export class KivDebugLogRoute {
  handleUrl(_action: string): ReactElement {
    // The props can be left out where the page takes none; the handlers above pass an empty object
    // because the key follows it.
    return latePage(() => import("@/debug/app-log-page"), "AppLogPage");
  }
}

@Route({ path: URLProtocols.KIV_UI_COMPONENTS })
export class KivUIRoute {
  handleUrl(_action: string): ReactElement {
    return latePage(() => import("@/debug/app-ui-page"), "AppUIPage");
  }
}

@Route({ path: URLProtocols.KIV_WEBVIEW })
@Route({ path: URLProtocols.KIV_WEBVIEW_V2 })
export class KivWebviewRoute {
  handleUrl(action: string): ReactElement {
    const params = UrlUtils.getUrlParams(action);
    let uri = params.get("url") ?? "";
    // An address that arrives escaped starts with `https%3A` in place of `https:`. It is read
    // again through `textOf` before the scheme is checked below, since in its escaped form it
    // would fail that check and get a second scheme in front.
    if (/^https?%3A/i.test(uri)) uri = UrlUtils.textOf(action, "url") ?? "";
    // An empty address stays empty, since parameters or a scheme alone would lead nowhere. If
    // `url` was read as `page?a=1` and `b` as 2, the loop makes `page?a=1&b=2`; `title` belongs to
    // this app's own page and stays out, as do empty values.
    if (uri) {
      // parameters of the contained URL were read as separate ones, so they are added again
      for (const [name, value] of params) if (name !== "url" && name !== "title" && value) uri += `&${name}=${value}`;
      if (!/^https?:\/\//i.test(uri)) uri = `https://${uri}`;
    }
    // The raw value is the fallback for a title that `textOf` gives as null or undefined; an empty
    // text from `textOf` is kept, since `??` lets it through.
    const title = UrlUtils.textOf(action, "title") ?? params.get("title");
    return latePage(() => import("@/base-ui/pages/webview-page"), "WebviewPage", { uri, title });
  }
}

@Route({ path: URLProtocols.JUMP_LINK })
export class KivJumpLink {
  handleUrl(action: string): ReactElement {
    // The URL goes to the page unparsed, so a link without a mini program still opens the page,
    // which then shows the error. Parsing it here would throw before there is a page to show
    // anything.
    return <JumpLinkPage key={UniqueKey()} action={action} />;
  }
}
