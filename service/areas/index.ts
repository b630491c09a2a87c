import type { Hono } from "hono";
import type { ServiceEnv } from "../http";
import type { World } from "../world/world";
import { approval } from "./approval";
import { arrears } from "./arrears";
import { auth } from "./auth";
import { billingStatistics } from "./billing-statistics";
import { charges } from "./charges";
import { chat } from "./chat";
import { clinic } from "./clinic";
import { configurations } from "./configurations";
import { consultations } from "./consultations";
import { decisionSupport } from "./decision-support";
import { deliveries } from "./deliveries";
import { dispensings } from "./dispensings";
import { doctorCertificates } from "./doctor-certificates";
import { effectTexts } from "./effect-texts";
import { examinations } from "./examinations";
import { executions } from "./executions";
import { followUps } from "./follow-ups";
import { fullChecks } from "./full-checks";
import { goods } from "./goods";
import { goodsArchive } from "./goods-archive";
import { goodsSearch } from "./goods-search";
import { home } from "./home";
import { hospital } from "./hospital";
import { insurance } from "./insurance";
import { insuranceStatementFiles, insuranceStatements } from "./insurance-statements";
import { mall } from "./mall";
import { messages } from "./messages";
import { onlineConsultations } from "./online-consultations";
import { onlineDoctor } from "./online-doctor";
import { operationStatistics } from "./operation-statistics";
import { orderCloud } from "./order-cloud";
import { outsidePharmacies } from "./outside-pharmacies";
import { patientAccounts } from "./patient-accounts";
import { patientCards } from "./patient-cards";
import { patientOrders } from "./patient-orders";
import { patientTraces } from "./patient-traces";
import { patients } from "./patients";
import { payments } from "./payments";
import { plugin } from "./plugin";
import { property } from "./property";
import { pushDevices } from "./push-devices";
import { questionSheets } from "./question-sheets";
import { refunds } from "./refunds";
import { registrationBoard } from "./registration-board";
import { registrationPrices } from "./registration-prices";
import { registrationSchedules } from "./registration-schedules";
import { registrations } from "./registrations";
import { reportShares } from "./report-shares";
import { requisitions } from "./requisitions";
import { statistics } from "./statistics";
import { stockChecks } from "./stock-checks";
import { stockIn } from "./stock-in";
import { stockList } from "./stock-list";
import { stockOut } from "./stock-out";
import { storage, storedFiles } from "./storage";
import { suggestions } from "./suggestions";
import { suppliers } from "./suppliers";
import { templates } from "./templates";
import { therapistDays } from "./therapist-days";
import { therapyAppointments } from "./therapy-appointments";
import { transfers } from "./transfers";
import { user } from "./user";
import { wallet } from "./wallet";
import { workStatistics } from "./work-statistics";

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
