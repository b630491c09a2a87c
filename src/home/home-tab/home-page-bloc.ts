/*
 * Gathers what the home page shows: settings, the doctor's card and the numbers of open tasks.
 * Creating the bloc dispatches the initial event, which copies clinic and employee, subscribes to
 * the sources of change and then loads everything once. Answers go through `keep`, which changes
 * one long-lived state object and emits a copy of it, so each answer appears without waiting for
 * the others. The long-lived object also lies in the clinic's memory cache, from which the next
 * bloc begins. Later messages, returns to the page and returns to the application repeat the
 * counts, whereas a new connection repeats the whole loading.
 */
import { debounceTime, distinctUntilChanged, filter, merge, skip } from "rxjs";
import { AppState } from "@/base-business/app-state";
import { clinicMark } from "@/base-business/clinic-cache";
import { causeOf, isConnectionFailure } from "@/base-business/error-text";
import { onlineMessageManager } from "@/base-business/online-message/online-message-manager";
import { clinicSharedPreferences } from "@/base-business/preferences";
import { session } from "@/base-business/session";
import { isOnTop } from "@/base-ui/navigator/close-page-of";
import { actionEvent, Bloc, BlocEvent } from "@/bloc/bloc";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { LogUtils } from "@/common-base-module/log";
import { clinicScopeMemoryCache } from "@/common-base-module/memory-cache";
import { ApiMixService } from "@/data/settings/api-mix-service";
import { GetClinicBasicSetting } from "@/data/settings/config-records";
import { InventoryAgent } from "@/inventory/data/inventory-agent";
import { ExecuteCountInventoryItemStatus } from "@/inventory/data/inventory-codes";
import { PortalAgent } from "@/inventory/data/portal-agent";
import { IMSceneType } from "@/outpatient/data/online/im-codes";
import { imService } from "@/outpatient/data/online/im-service";
import { AppointmentRequestsAgent } from "@/registration/data/appointment-requests-agent";
import { PatientRegAuditStatus } from "@/registration/data/registration-codes";
import { ClinicAgent } from "@/user-center/clinic-agent";
import { ModuleIds, ModuleIdUtils, ModuleRolesId } from "@/user-center/clinic-codes";
import { mayEnter } from "@/user-center/module-access";
import { userCenter } from "@/user-center/user-center";
import {
  HomeDataFetchedState,
  State,
  TodoInventoryFetchState,
  UnReadOutpatientMsgFetchState,
  UnReadRevisitMsgFetchState,
} from "./home-page-state";

class _EventInit extends BlocEvent {}
/**
 * Carries a finished state to be emitted. Without one, the handler emits a copy of the kept state.
 */
class _EventUpdate extends BlocEvent {
  constructor(readonly state?: State) {
    super();
  }
}

const PREF_BASIC_SETTING = "homeBasicSetting";
const keptState = "homeState";

/**
 * The state with which the page begins. The page is created again whenever its tab is opened, so the last state is
 * used, or after a start the stored settings. This keeps items from moving when the data is loaded.
 */
function lastState(): State {
  // The cache holds the very object that `keep` changes later, so it stays up to date without
  // being set again. Replacing the object instead of changing it would break this.
  let state: State | undefined = clinicScopeMemoryCache.get(keptState);
  if (!state) {
    state = new State();
    state.clinicBasicSetting = JsonMapper.deserialize(
      GetClinicBasicSetting,
      clinicSharedPreferences.getObject(PREF_BASIC_SETTING),
    );
    clinicScopeMemoryCache.set(keptState, state);
  }
  return state;
}

/** Loads the clinic's settings and the numbers of open tasks for the home page. */
export class HomePageBloc extends Bloc<State> {
  /**
   * Filled on first use, so that `initialState` works even if it is called before this class's
   * constructor body runs. Asking `lastState` twice does no harm, because the second call finds
   * the cached object.
   */
  private _innerState: State | undefined;

  constructor() {
    super();
    void this.dispatch(new _EventInit());
  }

  get innerState(): State {
    this._innerState ??= lastState();
    return this._innerState;
  }

  override initialState(): State {
    return this.innerState;
  }

  update(state?: State): void {
    void this.dispatch(new _EventUpdate(state));
  }

  @actionEvent(_EventInit)
  protected async _mapEventInit(): Promise<void> {
    // Copies both values into the state and starts no request. It runs once directly, so that
    // clinic and employee are there before `loadAll` checks what the employee may open.
    const follow = () => this.keep({ clinic: userCenter.clinic, clinicEmployee: userCenter.employee });
    follow();
    userCenter.sUpdatedUserCenterObserver.subscribe(follow).addToDisposableBag(this);
    // after a global sign-in, no clinic is chosen yet
    if (userCenter.clinic) await this._loadFirstPage();
  }

  @actionEvent(_EventUpdate)
  protected async *_mapEventUpdate({ state }: _EventUpdate): AsyncGenerator<State> {
    yield state ?? this.innerState.clone();
  }

  private async _loadFirstPage(): Promise<void> {
    // The one source of the outpatient number. Repeated equal numbers are dropped, so they don't
    // cause a new state.
    imService.unReadOnlineOutpatientMsgObserver
      .pipe(distinctUntilChanged())
      .subscribe((count) => this.keep({ unReadOutpatientMsg: count }, UnReadOutpatientMsgFetchState))
      .addToDisposableBag(this);
    // requests for appointments come as chat messages too, but not as the employee's own
    const received = imService.allNewMessageObserver.pipe(
      filter(({ fromUserId }) => fromUserId !== session.employeeId),
    );
    // Skips the first value, then lets only true pass. Of the values true, false, true, just the
    // last one leads to a new count.
    const resumed = AppState.foregroundState.pipe(skip(1), filter(Boolean));
    // the employee may have finished some tasks, wherever he comes from
    const returned = AppState.returnObserver.pipe(filter(() => isOnTop(this)));
    // wait a moment: the service must have heard first which messages were read
    merge(received, imService.unReadPatientRevisitMsgObserver, imService.ctrlMsgObserver, resumed, returned)
      .pipe(debounceTime(200))
      .subscribe(() => this.refreshCounts())
      .addToDisposableBag(this);
    // Repeats the settings and the card as well as the counts, since each of them may have failed
    // without a connection.
    onlineMessageManager.reconnectedObserver.subscribe(() => void this.loadAll()).addToDisposableBag(this);
    // Comes after the subscriptions, so that a message arriving during the first loading isn't
    // missed.
    await this.loadAll();
  }

  private async loadAll(): Promise<void> {
    // The parts run side by side. A failed request is caught within its part, so the others go on
    // and the line below is still reached.
    await Promise.all([this.loadSettings(), this.loadDoctorCard(), this.refreshCounts()]);
    // Changes nothing, but emits the state once more under the class that marks the end of
    // loading.
    this.keep({}, HomeDataFetchedState);
  }

  private async loadSettings(): Promise<void> {
    const isInStatistics = mayEnter(this.innerState.clinic, [ModuleIds.MODULE_ID_STATISTICS]);
    // Taken before the request starts. If the clinic is switched while the answer is on its way,
    // the settings aren't stored as those of the new clinic.
    const isSameClinic = clinicMark();
    await Promise.all([
      this.load(ApiMixService.getPropertyV3("clinic", "", "clinicBasic", GetClinicBasicSetting), (setting) => {
        if (isSameClinic()) clinicSharedPreferences.setObject(PREF_BASIC_SETTING, setting);
        return { clinicBasicSetting: setting };
      }),
      isInStatistics && this.load(userCenter.getEcAuthBindList(), ({ isShowOrderCloud }) => ({ isShowOrderCloud })),
    ]);
  }

  /** Loads the doctor's card, which he can share with patients. Only doctors in the online service have one. */
  private async loadDoctorCard(): Promise<void> {
    const { clinic, clinicEmployee } = this.innerState;
    // Falls back to `employeeId` only if `id` is null or undefined. Without either, or without the
    // doctor's role, no request is sent.
    const doctorId = clinicEmployee?.id ?? clinicEmployee?.employeeId;
    if (!doctorId || !clinic?.canOfRole(ModuleRolesId.ROLE_DOCTOR_ID)) return;
    // Each request ignores its own failure, so one that fails doesn't cancel the other.
    const [mcConfig, doctorDetailInfo] = await Promise.all([
      ApiMixService.getQuorinConfig().catchIgnore(),
      ClinicAgent.getCanShowMCDoctorDetailInfo(doctorId).catchIgnore(),
    ]);
    // The three values are set together. `canShowDoctorShare` is therefore true only with a
    // `doctorDetailInfo`, and `HomePage` relies on that when it opens the card.
    this.keep({ mcConfig, doctorDetailInfo, canShowDoctorShare: !!mcConfig?.isQuorinOpen && !!doctorDetailInfo });
  }

  /** Loads the numbers of open tasks, but only for areas that the employee can open. */
  private async refreshCounts(): Promise<void> {
    const { clinic } = this.innerState;
    const isInStock = mayEnter(clinic, ModuleIdUtils.All_INVENTORY_MODULE_LIST);
    imService.unReadMsgUpdateTrigger.next(0);
    // A count the employee has no access to leaves false in the list, which `Promise.all` accepts
    // as a finished entry. In the sum of the stock tasks a missing number counts as 0: with
    // `stockIn` 2, `stockWarn` 3 and nothing else, the result is 5. The sum is undefined until the
    // first answer.
    await Promise.all([
      mayEnter(clinic, [ModuleIds.MODULE_ID_PATIENT]) &&
        this.load(
          imService.getUnReadMsg(IMSceneType.patientConsultation),
          (count) => ({ unReadRevisitMsg: count }),
          UnReadRevisitMsgFetchState,
        ),
      mayEnter(clinic, [ModuleIds.MODULE_ID_REGISTER]) &&
        this.load(AppointmentRequestsAgent.getRegistrationQueryApplyAudit(), ({ rows = [] }) => ({
          regUnAuditMsgCount: rows.filter((row) => row.applyAuditStatus === PatientRegAuditStatus.pending).length,
        })),
      isInStock &&
        this.load(InventoryAgent.getStockCheckTasks(), (tasks) => ({
          stockCheckTask: tasks.filter(({ status = 0 }) => status < ExecuteCountInventoryItemStatus.taskCompleted)
            .length,
        })),
      isInStock &&
        this.load(
          PortalAgent.getPortalTodoDetail(),
          (todos) => ({
            inventoryTodoCount: [
              todos.stockIn,
              todos.stockOut,
              todos.stockTransIn,
              todos.stockTransOut,
              todos.stockWarn,
              todos.expiredWarn,
            ].reduce<number>((sum, count = 0) => sum + count, 0),
          }),
          TodoInventoryFetchState,
        ),
    ]);
  }

  /** Updates the state as soon as a request is answered. If it fails, the old values stay. */
  private async load<T>(
    request: Promise<T>,
    read: (answer: NonNullable<T>) => Partial<State>,
    Arrived?: new () => State,
  ): Promise<void> {
    try {
      const answer = await request;
      // An empty answer spreads false, which adds nothing, so the old values stay. It still proves
      // that there is a connection, so `isOffline` is cleared in this case too.
      this.keep({ ...(answer !== undefined && answer !== null && read(answer)), isOffline: false }, Arrived);
    } catch (error) {
      LogUtils.w("HomePageBloc.load error = ", error);
      // Other errors are logged only, because the page tells the user that the network is missing
      // when this is set.
      if (isConnectionFailure(causeOf(error))) this.keep({ isOffline: true });
    }
  }

  /**
   * The kept object is changed first, then its fields are copied into a new object of the class
   * `Arrived`. States already emitted this way don't change afterwards, and listeners can tell by
   * the class what has arrived.
   */
  private keep(changes: Partial<State>, Arrived: new () => State = State): void {
    Object.assign(this.innerState, changes);
    this.update(Object.assign(new Arrived(), this.innerState));
  }
}
