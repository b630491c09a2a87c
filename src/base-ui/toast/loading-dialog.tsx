import { View, WillPopListener } from "@host";
import { createRef, type ReactNode } from "react";
import { BehaviorSubject, firstValueFrom, from, race } from "rxjs";
import { Completer, delayed } from "@/common-base-module/async";
import { DisposableTracker } from "@/common-base-module/disposable";
import { LogUtils } from "@/common-base-module/log";
import { Colors } from "@/theme/colors";
import type { PictureName } from "@/theme/picture-names";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { BaseComponent } from "../base-component";
import { showDialog } from "../dialog/dialog-builder";
import { KIVNavigator } from "../navigator/kiv-navigator";
import { UniqueKey } from "../navigator/route";
import { AssetImageView } from "../views/asset-image";
import { KivText } from "../views/kiv-text";
import { LoadingView } from "../views/loading-view";

const routeName = "loading";

/** what the user works on; a loading dialog may lie over it */
const currentPlace = (): string | undefined =>
  KIVNavigator.getAllRoutes().find((route) => !route.passThrough && route.routeName !== routeName)?._innerKey;

/**
 * Covers the page while a slow step runs, then shows the result. Make a new one for each step: once closed, it never
 * shows again.
 */
export class LoadingDialog extends DisposableTracker {
  /** false once the dialog is closed */
  readonly dialogShowState = new BehaviorSubject(true);
  /** picture of the result; undefined while the step runs */
  image: PictureName | undefined;
  title: string | undefined;
  private readonly innerKey = UniqueKey();
  private readonly _dialogImpl = createRef<LoadingDialogView>();
  private readonly _hiddenResult = new Completer();
  private _isShowing = false;
  private _isHidden = false;
  private place: string | undefined;

  /** `mustWait`: the user can't go back to the page before the step has ended. */
  constructor(
    public message = "",
    readonly mustWait = false,
  ) {
    super();
  }

  /** Whether the user has stopped waiting: he has closed the dialog, left the page or opened another one. */
  get isLeft(): boolean {
    return this._isHidden || (this.place !== undefined && currentPlace() !== this.place);
  }

  /** With a delay, a step that ends sooner shows no dialog. */
  show(delayInMills = 0): void {
    // what the tap has closed may wait for the keyboard
    KIVNavigator.inTurn(() => {
      this.place = currentPlace();
    });
    if (delayInMills === 0) this.open();
    else
      delayed(delayInMills)
        .subscribe(() => !this.isLeft && this.open())
        .addToDisposableBag(this);
  }

  async hide(animated = true): Promise<void> {
    if (!this._isHidden) {
      LogUtils.d(`LoadingDialog hide animate = ${animated}`);
      this._isHidden = true;
      this.closeDisposables();
      if (this._isShowing) await KIVNavigator.removeRoute(this.innerKey, undefined, animated);
      else this.end();
    }
    return this._hiddenResult.promise;
  }

  success(message: string, hideAfterInMills = 1000): Promise<void> {
    return this.showResult({ message, image: "image_dlg_success" }, hideAfterInMills);
  }

  fail(message: string, hideAfterInMills = 3000, title?: string): Promise<void> {
    return this.showResult({ message, image: "image_dlg_fail", title }, hideAfterInMills);
  }

  async hideDelay(delay: number): Promise<void> {
    await firstValueFrom(race(from(this._hiddenResult.promise), delayed(delay)));
    await this.hide();
  }

  private showResult(
    result: Pick<LoadingDialog, "message" | "image"> & { title?: string | undefined },
    hideAfterInMills: number,
  ): Promise<void> {
    if (hideAfterInMills === 0) return this.hide();
    Object.assign(this, result);
    this.open();
    this._dialogImpl.current?.update();
    return this.hideDelay(hideAfterInMills);
  }

  private open(): void {
    this.closeDisposables();
    if (this._isHidden || this._isShowing) return;
    this._isShowing = true;
    showDialog(<LoadingDialogView ref={this._dialogImpl} dialog={this} />, {
      alignItems: "center",
      // the user may be typing: keep the keyboard open
      autoBlurText: false,
      routeName,
      _innerKey: this.innerKey,
    }).then(() => this.end());
  }

  private end(): void {
    this._isHidden = true;
    this._isShowing = false;
    this.dialogShowState.next(false);
    this.dialogShowState.complete();
    this._hiddenResult.resolve();
  }
}

class LoadingDialogView extends BaseComponent<{ dialog: LoadingDialog }> {
  update(): void {
    this.requestRender();
  }

  override render(): ReactNode {
    const { message, image, title, mustWait } = this.props.dialog;
    return (
      <View
        style={{
          alignItems: "center",
          gap: Sizes.dp10,
          minWidth: Sizes.dp120,
          maxWidth: Sizes.dp213,
          paddingHorizontal: Sizes.dp16,
          paddingTop: Sizes.dp18,
          paddingBottom: Sizes.dp14,
          borderRadius: Sizes.dp6,
          backgroundColor: `${Colors.black}E6`,
        }}
      >
        {mustWait && <WillPopListener onWillPop={() => {}} />}
        {image ? (
          <AssetImageView name={image} tintColor={Colors.white} style={{ width: Sizes.dp32, height: Sizes.dp32 }} />
        ) : (
          <LoadingView size={Sizes.dp32} />
        )}
        {title && <KivText style={[TextStyles.t16MW, { textAlign: "center" }]}>{title}</KivText>}
        <KivText style={[TextStyles.t14NW, { textAlign: "center" }]}>{message}</KivText>
      </View>
    );
  }
}
