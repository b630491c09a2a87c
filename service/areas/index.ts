/*
 * Gathers the calls of the service into three lists, which differ in what a call can count on.
 * `areas` pairs each area with the roles that may read and write, and its calls find the employee
 * and the clinic in the session. `openAreas` and `otherHosts` carry no roles, as they have no
 * session to check them against. An area is a function that returns a Hono app, so its calls come
 * into being only when it is called with a world. The order within `areas` is part of the
 * behaviour, since some paths match more than one area.
 */
import type { Hono } from "hono";
import type { ServiceEnv } from "../http";
import {
  caregivers,
  doctors,
  everybody,
  type Holders,
  pharmacists,
  stockKeepers,
  stockMovers,
  stockWriters,
} from "../rights";
import type { World } from "../world/world";
import { arrears } from "./charge/arrears";
import { charges } from "./charge/charges";
import { deliveries } from "./charge/deliveries";
import { insurance } from "./charge/insurance";
import { insuranceStatementFiles, insuranceStatements } from "./charge/insurance-statements";
import { orderCloud } from "./charge/order-cloud";
import { outsidePharmacies } from "./charge/outside-pharmacies";
import { payments } from "./charge/payments";
import { refunds } from "./charge/refunds";
import { wallet } from "./charge/wallet";
import { chat } from "./chat/chat";
import { onlineConsultations } from "./chat/online-consultations";
import { onlineDoctor } from "./chat/online-doctor";
import { questionSheets } from "./chat/question-sheets";
import { clinic } from "./clinic/clinic";
import { configurations } from "./clinic/configurations";
import { home } from "./clinic/home";
import { mall } from "./clinic/mall";
import { messages } from "./clinic/messages";
import { plugin } from "./clinic/plugin";
import { property } from "./clinic/property";
import { storage, storedFiles } from "./clinic/storage";
import { consultations } from "./consultation/consultations";
import { decisionSupport } from "./consultation/decision-support";
import { examinations } from "./consultation/examinations";
import { orderPrices } from "./consultation/order-prices";
import { suggestions } from "./consultation/suggestions";
import { templates } from "./consultation/templates";
import { goods } from "./goods/goods";
import { goodsArchive } from "./goods/goods-archive";
import { goodsSearch } from "./goods/goods-search";
import { suppliers } from "./goods/suppliers";
import { effectTexts } from "./nurse/effect-texts";
import { executions } from "./nurse/executions";
import { followUps } from "./patients/follow-ups";
import { hospital } from "./patients/hospital";
import { patientAccounts } from "./patients/patient-accounts";
import { patientCards } from "./patients/patient-cards";
import { patientOrders } from "./patients/patient-orders";
import { patientTraces } from "./patients/patient-traces";
import { patients } from "./patients/patients";
import { approval } from "./people/approval";
import { auth } from "./people/auth";
import { doctorCertificates } from "./people/doctor-certificates";
import { pushDevices } from "./people/push-devices";
import { user } from "./people/user";
import { dispensings } from "./pharmacy/dispensings";
import { registrationBoard } from "./registration/registration-board";
import { registrationPrices } from "./registration/registration-prices";
import { registrationSchedules } from "./registration/registration-schedules";
import { registrations } from "./registration/registrations";
import { therapistDays } from "./registration/therapist-days";
import { therapyAppointments } from "./registration/therapy-appointments";
import { billingStatistics } from "./statistics/billing-statistics";
import { operationStatistics } from "./statistics/operation-statistics";
import { reportShares } from "./statistics/report-shares";
import { statistics } from "./statistics/statistics";
import { workStatistics } from "./statistics/work-statistics";
import { fullChecks } from "./stock/full-checks";
import { requisitions } from "./stock/requisitions";
import { stockChecks } from "./stock/stock-checks";
import { stockIn } from "./stock/stock-in";
import { stockList } from "./stock/stock-list";
import { stockOut } from "./stock/stock-out";
import { transfers } from "./stock/transfers";

/** Creates the calls of an area. */
export type Area = (world: World) => Hono<ServiceEnv>;

/** An area's calls, and the roles that may read (GET) and write. The area itself may be stricter. */
interface DeclaredArea {
  /**
   * Where two areas match the same path, the one with the fixed path has to come first in the
   * list, since a parameter takes any text. For example, GET /charge/execute-effect-templates
   * belongs to `effectTexts`; if `charges` came first, its /charge/:id would match with
   * `execute-effect-templates` as the id. A new area with a fixed path under /charge, /nurse,
   * /registrations or /goods therefore goes above the area that has a parameter in that place.
   * Areas that need no state, such as `effectTexts`, take no world, which TypeScript accepts for a
   * function of this type.
   */
  area: Area;
  /**
   * Goes by the HTTP method and not by what a call does, so a list that is fetched with POST falls
   * under `write` instead; `requisitions` names the same holders twice for that reason. Elsewhere
   * the two differ: `dispensings` is read by caregivers and written by pharmacists,
   * `consultations` is read by caregivers and written by doctors. The holders apply to the GET
   * calls of an area alike. A finer rule belongs in the area, as in `executions`, which can refuse
   * a sheet finished by others to a caregiver who may read the rest.
   */
  read: Holders;
  /**
   * The value `everybody` doesn't mean that each employee may change the data, as the area can add
   * a check: `suppliers` is declared with it, yet its POST /goods/supplier calls
   * `requireStockKeeper` and answers 403 to employees without an inventory module. Likewise
   * `executions` admits caregivers and then asks for the nurse station module. Both checks have to
   * pass, so widening this member doesn't lift the area's own rule. Before narrowing it, look for
   * calls that only read but use POST, since employees outside the new holders would lose those
   * too.
   */
  write: Holders;
}

/** Paths are relative to the API root; `c.var.session` holds the employee and the clinic. Add new areas here. */
export const areas: DeclaredArea[] = [
  { area: user, read: everybody, write: everybody },
  { area: clinic, read: everybody, write: everybody },
  { area: approval, read: everybody, write: everybody },
  { area: onlineDoctor, read: everybody, write: everybody },
  { area: configurations, read: everybody, write: everybody },
  { area: effectTexts, read: caregivers, write: caregivers },
  // must follow configurations and effectTexts: its /charge/:id also matches their paths
  { area: charges, read: caregivers, write: caregivers },
  { area: payments, read: caregivers, write: caregivers },
  { area: refunds, read: caregivers, write: caregivers },
  { area: arrears, read: caregivers, write: caregivers },
  { area: patientCards, read: caregivers, write: caregivers },
  { area: statistics, read: everybody, write: everybody },
  { area: billingStatistics, read: everybody, write: everybody },
  { area: workStatistics, read: everybody, write: everybody },
  { area: operationStatistics, read: everybody, write: everybody },
  { area: reportShares, read: everybody, write: everybody },
  { area: orderCloud, read: everybody, write: everybody },
  { area: deliveries, read: caregivers, write: caregivers },
  { area: outsidePharmacies, read: caregivers, write: caregivers },
  { area: wallet, read: caregivers, write: caregivers },
  { area: dispensings, read: caregivers, write: pharmacists },
  { area: property, read: everybody, write: everybody },
  { area: storage, read: everybody, write: everybody },
  { area: pushDevices, read: everybody, write: everybody },
  { area: messages, read: everybody, write: everybody },
  { area: home, read: everybody, write: everybody },
  { area: insurance, read: everybody, write: everybody },
  { area: insuranceStatements, read: everybody, write: everybody },
  { area: patients, read: caregivers, write: caregivers },
  { area: patientOrders, read: caregivers, write: caregivers },
  { area: patientTraces, read: caregivers, write: caregivers },
  { area: hospital, read: caregivers, write: caregivers },
  { area: questionSheets, read: caregivers, write: doctors },
  { area: orderPrices, read: caregivers, write: caregivers },
  { area: consultations, read: caregivers, write: doctors },
  { area: onlineConsultations, read: doctors, write: doctors },
  { area: chat, read: caregivers, write: caregivers },
  { area: patientAccounts, read: caregivers, write: caregivers },
  { area: registrationSchedules, read: everybody, write: caregivers },
  { area: registrationPrices, read: caregivers, write: caregivers },
  { area: registrationBoard, read: caregivers, write: caregivers },
  { area: therapistDays, read: caregivers, write: caregivers },
  // must follow the area above: its /nurse/therapy-registrations/:id also matches /kan-ban
  { area: therapyAppointments, read: caregivers, write: caregivers },
  // must follow the areas above: its /registrations/:id also matches their paths
  { area: registrations, read: caregivers, write: caregivers },
  // must follow the therapy appointments: its /nurse/:id also matches their paths
  { area: executions, read: caregivers, write: caregivers },
  { area: decisionSupport, read: doctors, write: doctors },
  { area: suggestions, read: caregivers, write: caregivers },
  { area: doctorCertificates, read: everybody, write: everybody },
  { area: templates, read: doctors, write: doctors },
  { area: followUps, read: caregivers, write: caregivers },
  { area: examinations, read: caregivers, write: caregivers },
  { area: goodsSearch, read: everybody, write: everybody },
  { area: goodsArchive, read: everybody, write: everybody },
  { area: stockList, read: everybody, write: everybody },
  { area: stockChecks, read: stockKeepers, write: stockKeepers },
  { area: fullChecks, read: stockKeepers, write: stockKeepers },
  { area: stockIn, read: stockKeepers, write: stockMovers },
  { area: stockOut, read: stockKeepers, write: stockWriters },
  // its lists are read with POST, so readers need the right to write
  { area: requisitions, read: stockKeepers, write: stockKeepers },
  { area: transfers, read: stockKeepers, write: stockMovers },
  { area: suppliers, read: everybody, write: everybody },
  // must be last: its /goods/:goodsId also matches the other paths under /goods
  { area: goods, read: everybody, write: everybody },
];

/** Also relative to the API root, but called without a clinic's token, so there is no `c.var.session`. */
export const openAreas: Area[] = [auth, plugin];

/** Calls that the real service answers on other hosts. Paths start at the origin's root, and there is no session. */
export const otherHosts: Area[] = [storedFiles, insuranceStatementFiles, mall];
