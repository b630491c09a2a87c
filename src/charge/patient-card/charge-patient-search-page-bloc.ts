/*
 * Keeps the cards that a sheet can use, which of them are checked, and the search for cards of
 * other holders. The request methods dispatch events, whose handlers either publish a change at
 * once or push into one of two subjects. Both subjects load through `switchMap` and publish the
 * result as a partial state, so a newer trigger drops the older answer. The two loads fill
 * different lists but share `searching` and `searchError`. In the end, `chosenCards` turns the
 * current state into promotions for the caller.
 */
import { catchError, defer, map, type Observable, of, Subject, switchMap } from "rxjs";
import { actionEvent, Bloc, BlocEvent } from "@/bloc/bloc";
import { JsonMapper } from "@/common-base-module/json-mapper";
import type { Patient } from "@/data/patient/patient";
import { userCenter } from "@/user-center/user-center";
import { ChargeAgent } from "../data/charge-agent";
import type { PatientCardRow } from "../data/payment/patient-cards";
import { PatientCardPromotion } from "../data/promotion-records";

/** A card from a search, or one that the sheet already has. */
export type CardRow = PatientCardRow & Pick<PatientCardPromotion, "name">;

export class State {
  searching = false;
  searchError?: unknown;
  /** the patient's own cards */
  patientCardList: readonly CardRow[] = [];
  mobile = "";
  /** the cards found for the mobile number */
  otherPatientCardList: readonly CardRow[] = [];
  /** cards of other holders that were selected, even if the selection was removed again */
  selectedOtherCard: readonly CardRow[] = [];

  /** Only a complete number is searched for. Until then, the page shows the known cards. */
  get isShowOtherPatientCard(): boolean {
    return isWholeMobile(this.mobile);
  }
}

/**
 * Flips the card with the same id in a new list and leaves the given one untouched. A missing
 * `checked` counts as off, so the first toggle gives true.
 */
const toggled = (cards: readonly CardRow[], { id }: CardRow): CardRow[] =>
  cards.map((card) => (card.id === id ? { ...card, checked: !card.checked } : card));

/**
 * Anchored at both ends: a 1 with exactly ten more digits passes, while a 1 with nine digits, or a
 * number with spaces, doesn't.
 */
const isWholeMobile = (text: string): boolean => /^1\d{10}$/.test(text);

class _EventInit extends BlocEvent {}
class _EventSearch extends BlocEvent {
  constructor(readonly mobile: string) {
    super();
  }
}
class _EventReload extends BlocEvent {}
/**
 * For the patient's own cards. `_EventSelectCardItem` is its counterpart for cards of other
 * holders and may pass a card on to this one.
 */
class _EventCardItemSelect extends BlocEvent {
  constructor(readonly item: CardRow) {
    super();
  }
}
class _EventSelectCardItem extends BlocEvent {
  constructor(readonly item: CardRow) {
    super();
  }
}

export interface ChargePatientSearchOptions {
  /** A sale may have no patient. */
  patient: Patient | undefined;
  /** the cards that the sheet already uses */
  patientCardPromotions: readonly PatientCardPromotion[];
}

export class ChargePatientSearchPageBloc extends Bloc<State> {
  private readonly _searchCardTrigger = new Subject<void>();
  /** the numbers to search for; an empty one cancels the current search */
  private readonly _searchOtherPatientCardTrigger = new Subject<string>();

  constructor(private readonly options: ChargePatientSearchOptions) {
    super();
    // `search` catches errors within the inner observable. An error that got through to the outer
    // stream would end this subscription, and later triggers would do nothing.
    this._searchCardTrigger
      .pipe(switchMap(() => this.search(() => this.loadOwnCards())))
      .subscribe((found) => this.publish(found))
      .addToDisposableBag(this);
    // The empty number also has to publish `searching: false`, because the search that it replaces
    // can no longer do so.
    this._searchOtherPatientCardTrigger
      .pipe(
        switchMap((mobile) =>
          mobile ? this.search(() => this.findOtherCards(mobile)) : of({ otherPatientCardList: [], searching: false }),
        ),
      )
      .subscribe((found) => this.publish(found))
      .addToDisposableBag(this);
    // Comes after both subscriptions: a `Subject` doesn't replay, so a trigger that fired before
    // them would be lost.
    void this.dispatch(new _EventInit());
  }

  override initialState(): State {
    return new State();
  }

  requestSearchPatientCardList(mobile: string): void {
    void this.dispatch(new _EventSearch(mobile));
  }
  requestReload(): void {
    void this.dispatch(new _EventReload());
  }
  /** Selects one of the patient's own cards, or removes the selection. */
  requestSelectOwnCard(item: CardRow): void {
    void this.dispatch(new _EventCardItemSelect(item));
  }
  requestSelectOtherCard(item: CardRow): void {
    void this.dispatch(new _EventSelectCardItem(item));
  }

  /** All cards; `checked` tells which ones the sheet is to use. */
  chosenCards(): PatientCardPromotion[] {
    const { patientCardList, selectedOtherCard } = this.currentState;
    // A card that only has a `cardName` gets it as its `name`.
    return [...patientCardList, ...selectedOtherCard].map((card) =>
      JsonMapper.deserialize(PatientCardPromotion, { ...card, name: card.name ?? card.cardName }),
    );
  }

  private publish(change: Partial<State>): void {
    // Copies into a real `State`, since a plain object would lose the getter
    // `isShowOtherPatientCard`. A key in `change` wins even if its value is undefined, which is
    // how `searchError` gets cleared.
    this.emitState(Object.assign(new State(), this.currentState, change));
  }

  private search(load: () => Promise<Partial<State>>): Observable<Partial<State>> {
    this.publish({ searching: true, searchError: undefined });
    // A failure becomes a state without any list, so the cards loaded before stay in place.
    return defer(load).pipe(
      map((found) => ({ ...found, searching: false })),
      catchError((searchError: unknown) => of({ searchError, searching: false })),
    );
  }

  private async loadOwnCards(): Promise<Partial<State>> {
    const { patient, patientCardPromotions: known } = this.options;
    const chainId = userCenter.clinic?.chainId;
    // Without a chain or a patient id, nothing is requested. All checked cards of the sheet then
    // count as other holders' cards.
    const own = chainId && patient?.id ? await ChargeAgent.getChargePatientCardList(chainId, patient.id) : [];
    const isOwn = ({ id }: CardRow) => own.some((card) => card.id === id);
    // With own cards A and B, and B and C checked on the sheet, the first list is A and B, with
    // B's fields from the sheet winning, and the second is just C.
    return {
      // cards that the sheet already uses stay selected
      patientCardList: own.map((card) => ({ ...card, ...known.find(({ id }) => id === card.id) })),
      selectedOtherCard: known.filter((card) => card.checked && !isOwn(card)),
    };
  }

  private async findOtherCards(mobile: string): Promise<Partial<State>> {
    return { otherPatientCardList: await ChargeAgent.getOtherPatientCardListByMobile(mobile) };
  }

  @actionEvent(_EventInit)
  protected async _mapEventInit(): Promise<void> {
    this._searchCardTrigger.next();
  }

  @actionEvent(_EventSearch)
  protected async _mapEventSearch({ mobile }: _EventSearch): Promise<void> {
    // The old results go together with the old number, so they don't appear under the new one.
    this.publish({ mobile, otherPatientCardList: [] });
    // An incomplete number is passed on as an empty one, so that a search still running for the
    // previous number can't answer late.
    this._searchOtherPatientCardTrigger.next(isWholeMobile(mobile) ? mobile : "");
  }

  @actionEvent(_EventReload)
  protected async _mapEventReload(): Promise<void> {
    const { mobile, isShowOtherPatientCard } = this.currentState;
    if (isShowOtherPatientCard) this._searchOtherPatientCardTrigger.next(mobile);
    else this._searchCardTrigger.next();
  }

  @actionEvent(_EventCardItemSelect)
  protected async _mapEventCardItemSelect({ item }: _EventCardItemSelect): Promise<void> {
    this.publish({ patientCardList: toggled(this.currentState.patientCardList, item) });
  }

  @actionEvent(_EventSelectCardItem)
  protected async _mapEventSelectCardItem({ item }: _EventSelectCardItem): Promise<void> {
    const { patientCardList, selectedOtherCard } = this.currentState;
    // the number may be the patient's own
    if (patientCardList.some(({ id }) => id === item.id)) {
      // An own card has its mark in `patientCardList`. Adding it to the other list as well would
      // make `chosenCards` return it twice.
      this.requestSelectOwnCard(item);
      return;
    }
    // The first tap appends the card as checked. A second one only unchecks it, so that
    // `chosenCards` still reports it, with `checked` false.
    const isKnown = selectedOtherCard.some(({ id }) => id === item.id);
    this.publish({
      selectedOtherCard: isKnown
        ? toggled(selectedOtherCard, item)
        : [...selectedOtherCard, { ...item, checked: true }],
    });
  }
}
