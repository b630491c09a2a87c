/*
 * Draws the QR code of a payment in a bottom sheet and waits until it is paid. Mounting, a reload
 * and a tap on the expired code all push into one subject, and `switchMap` gives each push its own
 * run of asking for a code and polling for the payment, dropping the run before it. A paid check
 * closes the sheet with true. A run that ends without one leaves the sheet open, with either the
 * expired overlay or the error state.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { catchError, concat, defer, EMPTY, exhaustMap, filter, interval, Subject, switchMap, take, tap } from "rxjs";
import { QRView } from "@/base-ui/host-views/qr-view";
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { NetworkView } from "@/base-ui/pages/network-view";
import { showBottomSheet } from "@/base-ui/sheet/bottom-sheet";
import { BottomSheetHelper } from "@/base-ui/sheet/sheet-bars";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { SafeAreaBottomView } from "@/base-ui/views/safe-area-view";
import { KIVNetworkPageContentStatus } from "@/bloc/content-status";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { WalletPayMode } from "../data/charge-codes";
import type { CodePayment } from "./code-payments";

interface CreatePayQrViewProps {
  payment: CodePayment;
  payMode: WalletPayMode;
  /** of a side, in design pixels */
  size?: number;
}

const captions: Partial<Record<WalletPayMode, string>> = {
  [WalletPayMode.wechat]: "微信扫码支付",
  [WalletPayMode.alipay]: "支付宝扫码支付",
};
const checkingPeriod = 1000;
/**
 * 180 ticks of 1000 ms make 180 seconds, counted from the arrival of the code and not from the
 * request.
 */
const maxChecks = 180;

/** Shows a code that somebody scans to pay. It expires after three minutes and can be renewed. */
export class CreatePayQrView extends NetworkView<CreatePayQrViewProps> {
  override contentStatus = KIVNetworkPageContentStatus.loading;
  /**
   * Kept while a tap on the overlay fetches a new code, so the old picture stays under the overlay
   * until the reply replaces it.
   */
  private codeUrl: string | undefined;
  private isOver = false;
  private readonly requests = new Subject<void>();

  /** Answers true once the money has come. */
  static show({ title, ...props }: CreatePayQrViewProps & { title: string }): Promise<true | undefined> {
    return showBottomSheet<true>(
      <View style={{ overflow: "hidden", backgroundColor: Colors.white, ...KIVStyles.dialogBaseTopRadius }}>
        {BottomSheetHelper.createTitleBar(title)}
        <View style={{ height: pxToDp(272) }}>
          <CreatePayQrView {...props} />
        </View>
        <SafeAreaBottomView />
      </View>,
    );
  }

  override componentDidMount(): void {
    super.componentDidMount();
    this.requests
      .pipe(switchMap(() => this.follow()))
      .subscribe(() => closePageOf(this, true))
      .addToDisposableBag(this);
    // Must come after the subscription: a plain `Subject` drops what is emitted before anybody
    // listens, so no code would be requested.
    this.getPayDetail();
  }

  override reloadData(): void {
    this.setContentStatus(KIVNetworkPageContentStatus.loading);
    this.getPayDetail();
  }

  private getPayDetail(): void {
    this.requests.next();
  }

  /** Emits once when the current code is paid. */
  private follow() {
    const { payment } = this.props;
    // `take` stands before `exhaustMap`, so it counts ticks and not finished checks. A tick that
    // falls into a slow check is skipped but still uses up one of the 180, and two checks never
    // overlap.
    const paid = interval(checkingPeriod).pipe(
      take(maxChecks),
      // a failed check says nothing, so wait for the next one
      exhaustMap(() => payment.isPaid().catchIgnore()),
      filter((isPaid) => isPaid === true),
    );
    // `concat` gets here only after the last check has settled without a payment. It emits
    // nothing, so the run completes and the sheet stays open.
    const runOut = defer(() => {
      this.isOver = true;
      this.requestRender();
      return EMPTY;
    });
    // Errors are caught inside the run. One that got out through `switchMap` would end the
    // subscription made in `componentDidMount`, and later taps would do nothing.
    return defer(() => payment.request()).pipe(
      tap((codeUrl) => {
        this.codeUrl = codeUrl;
        // A reply without a code counts as expired at once, which gives the user the overlay to
        // tap instead of a blank square.
        this.isOver = !codeUrl;
        this.setContentStatus(KIVNetworkPageContentStatus.show_data);
      }),
      switchMap((codeUrl) => (codeUrl ? concat(paid, runOut).pipe(take(1)) : EMPTY)),
      catchError((error) => {
        this.setContentStatus(KIVNetworkPageContentStatus.error, error);
        return EMPTY;
      }),
    );
  }

  override renderContent(): ReactNode {
    const { payMode, size = 138 } = this.props;
    const side = pxToDp(size);
    return (
      <View style={{ ...KIVStyles.centerChild, flex: 1, gap: Sizes.dp16 }}>
        <View style={{ width: side, height: side, backgroundColor: Colors.white }}>
          {!!this.codeUrl && <QRView content={this.codeUrl} style={{ width: side, height: side }} />}
          {this.isOver && (
            <KivView
              airTestKey="点击刷新"
              style={{
                ...KIVStyles.centerChild,
                position: "absolute",
                top: 0,
                left: 0,
                width: side,
                height: side,
                gap: Sizes.dp4,
                backgroundColor: "#000000B3",
              }}
              onClick={() => this.getPayDetail()}
            >
              <KivText style={TextStyles.t16NW}>二维码失效</KivText>
              <KivText style={TextStyles.t14NW}>点击刷新</KivText>
            </KivView>
          )}
        </View>
        <KivText style={TextStyles.t14NT2}>{captions[payMode]}</KivText>
      </View>
    );
  }
}
