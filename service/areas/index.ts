import type { Hono } from "hono";
import type { ServiceEnv } from "../http";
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

/** Adds one area's calls. */
export type Area = (world: World) => Hono<ServiceEnv>;

/** Paths relative to the API root; `c.var.session` says who asks, and from which clinic. The place for a new area. */
export const areas: Area[] = [
  user,
  clinic,
  approval,
  onlineDoctor,
  configurations,
  effectTexts,
  // after configurations and effectTexts: its /charge/:id would answer for paths that begin so
  charges,
  payments,
  refunds,
  arrears,
  patientCards,
  statistics,
  billingStatistics,
  workStatistics,
  operationStatistics,
  reportShares,
  orderCloud,
  deliveries,
  outsidePharmacies,
  wallet,
  dispensings,
  property,
  storage,
  pushDevices,
  messages,
  home,
  insurance,
  insuranceStatements,
  patients,
  patientOrders,
  patientTraces,
  hospital,
  questionSheets,
  consultations,
  onlineConsultations,
  chat,
  patientAccounts,
  registrationSchedules,
  registrationPrices,
  registrationBoard,
  therapistDays,
  // after it: its /nurse/therapy-registrations/:id would answer for /kan-ban
  therapyAppointments,
  // after them: its /registrations/:id would answer for paths that begin so
  registrations,
  // stays behind the therapy appointments: its /nurse/:id would answer for their paths
  executions,
  decisionSupport,
  suggestions,
  doctorCertificates,
  templates,
  followUps,
  examinations,
  goodsSearch,
  goodsArchive,
  stockList,
  stockChecks,
  fullChecks,
  stockIn,
  stockOut,
  requisitions,
  transfers,
  suppliers,
  // stays last: its /goods/:goodsId would answer for every path that begins so
  goods,
];

/** Relative to the API root, but answered without a clinic's token: there is no `c.var.session`. */
export const openAreas: Area[] = [auth, plugin];

/** What the real service keeps on other hosts: paths from the origin's root, no session either. */
export const otherHosts: Area[] = [storedFiles, insuranceStatementFiles, mall];
