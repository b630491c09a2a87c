// Every picture of the client by name, as SVG. Both themes get all of them, so none is ever missing.
import { glyph, lettering, letteringWidth, picture, twoLayers } from "./drawing.mjs";

/** Colours that tell kinds of work apart. They occur in pictures only. */
const kinds = {
  "default-theme": { care: "#0A6CA0", desk: "#0B7A75", money: "#A8641A", goods: "#3C7A45", lead: "#75549A" },
  "chinese-medicine-theme": { care: "#2E6748", desk: "#2F6B78", money: "#A0592A", goods: "#7A6A1E", lead: "#8A4A55" },
};
/**
 * Stands outside `kinds` because it is the same in both themes. It goes to the pictures for
 * paying, sharing and signing in with WeChat.
 */
const wechatGreen = "#1B8A4B";

/**
 * Builds the whole table in one go and returns plain SVG strings; nothing is written to disk here.
 * `colors` is the theme's palette, and its values go into the markup as they are, so a missing key
 * doesn't fail but ends up as the text "undefined" in a `fill`. A wrong drawing name does fail:
 * `readGlyph` throws while the table is being built, and the caller then gets no pictures for that
 * theme at all.
 */
export function drawPictures(theme, colors) {
  // One colour for each kind of work, handed to `module` below. The theme must be a key of
  // `kinds`, otherwise there is nothing to take apart and this line throws a TypeError.
  const { care, desk, money, goods, lead } = kinds[theme];
  // Decides two things besides the colours of `kinds`: the red tint below, and whether the
  // pharmacy is shown as a labelled jar or as a pill.
  const chineseMedicine = theme === "chinese-medicine-theme";

  // 36 units at 160 pixels
  const module = (name, color) =>
    picture(36, 36, twoLayers(name, color, 36, { body: 0.28, outline: "light" }), 160 / 36);
  // The large picture for a page without content: 80 units at the usual 4 pixels, so 320 pixels
  // square. `twoLayers` appends the weights itself: "tray" is read as "tray-duotone" for the body
  // and "tray-thin" for the outline. So the name must come without a weight.
  const empty = (name) => picture(80, 80, twoLayers(name, colors.P1, 80, { body: 0.16, outline: "thin" }));
  // One flat colour without a margin: the glyph is as large as its square, so 14 units give 56
  // pixels and 24 give 96. Unlike with `module` and `empty`, the name may end in a weight, as in
  // "x-circle-fill"; without one the regular weight is read.
  const icon = (name, color, size) => picture(size, size, glyph(name, color, size));
  // White on a transparent ground, 112 pixels square, so it can be seen only on a coloured surface
  // that the client puts behind it.
  const quick = (name) => icon(name, colors.white, 28);

  // The white disc lies under the tint of 12 percent so that the page behind doesn't shine through
  // and change the colour. The glyph is half as wide as the disc and starts at 10, which centres
  // it: (40 - 20) / 2.
  const avatar = (name, color) =>
    picture(
      40,
      40,
      `<circle cx="20" cy="20" r="20" fill="${colors.white}"/><circle cx="20" cy="20" r="20" fill="${color}" fill-opacity="0.12"/>${glyph(name, color, 20, 10, 10)}`,
    );

  // A label 18 units high with text of size 12. Without a mark the text is centred: if three
  // characters measure 36 units, it starts at (41 - 36) / 2 = 2.5. With a mark it starts at 17,
  // just right of a glyph of 12 units placed at 4, and the caller must pass a larger width, as 57
  // for the infectious diseases. Nothing shrinks or wraps, so a longer text needs more width too.
  // Each character must be in letters.json, or `lettering` throws.
  const tag = (text, color, fill, width = 41, mark = "") =>
    picture(
      width,
      18,
      `<rect width="${width}" height="18" rx="3" fill="${fill}"/>${mark}${lettering(text, color, 12, mark ? 17 : (width - letteringWidth(text, 12)) / 2, 3)}`,
    );
  // The ground of the refund tags and of the one for infectious diseases. It isn't part of
  // `colors`, unlike the yellow ground Y4, so a change of the palette doesn't reach it.
  const redTint = chineseMedicine ? "#F8EAE9" : "#F9EAEA";

  // Returns a group, not a whole SVG, so that it can be put beside lettering within one `picture`.
  // Everything is drawn on a grid of 72 and then scaled, which keeps the corners in proportion: at
  // size 14 the radius of 14 becomes about 2.7.
  const brandTile = (size, color, x = 0, y = 0) =>
    `<g transform="translate(${x} ${y}) scale(${size / 72})"><rect width="72" height="72" rx="14" fill="${color}"/>${glyph("brand", colors.white, 72)}</g>`;

  // A pale ring with a bright quarter on top. The radius of 11 plus half the stroke of 2 makes 12,
  // so the ring just touches the edge of the square without being cut. The arc's ends lie at 45
  // degrees: 11 × cos 45° is 7.78, and 12 ∓ 7.78 gives 4.22 and 19.78. The centre is that of the
  // square, so the ring stays in place when it is turned.
  const spinner = picture(
    24,
    24,
    `<g fill="none" stroke="${colors.white}" stroke-width="2"><circle cx="12" cy="12" r="11" stroke-opacity="0.3"/><path d="M4.22 4.22A11 11 0 0 1 19.78 4.22"/></g>`,
  );

  /** From the accent's tint at the top into the page. */
  const backdrop = (width, height, drawing = "") =>
    picture(
      width,
      height,
      `<linearGradient id="tint" x1="0" y1="0" x2="0" y2="1"><stop stop-color="${colors.sheBaoCardOnTouch_bg}"/><stop offset="1" stop-color="${colors.window_bg}"/></linearGradient><rect width="${width}" height="${height}" fill="url(#tint)"/>${drawing}`,
      3,
    );

  // Several names may share a drawing, but a name must occur once, because a later entry silently
  // replaces an earlier one. Positions given by hand follow from the sizes and must change with
  // them. In `login_log_v2` the word starts at 82, ten units below the tile, and its 22 units end
  // at the height of 104. In `home_logo` the tile covers 19 to 33, the word follows at 38, and -1
  // centres its line of 16 in a height of 14.
  return {
    // home: work areas
    home_navi_jiezhen: module("stethoscope", care),
    home_navi_communication: module("chats-circle", care),
    home_navi_jianyan: module("test-tube", care),
    home_navi_hushizhan: module("syringe", care),
    home_navi_suifang: module("phone-call", care),
    home_navi_huanzhe: module("users", care),
    home_navi_chat: module("chat-circle-dots", care),
    home_navi_photo: module("camera", care),
    home_navi_guahao: module("ticket", desk),
    home_navi_yuyue_kanban: module("calendar-dots", desk),
    home_navi_shoufei: module("cash-register", money),
    home_nav_qingsuandan: module("receipt", money),
    home_navi_yaofang: module(chineseMedicine ? "jar-label" : "pill", goods),
    home_navi_kucun: module("package", goods),
    home_navi_storage: module("warehouse", goods),
    home_navi_scan_stockin: module("barcode", goods),
    home_navi_cloud: module("cloud", goods),
    home_tiskel_mall: module("storefront", goods),
    home_tiskel_double_eleven: module("shopping-bag", goods),
    home_tiskel_double_twelfth: module("gift", goods),
    home_navi_tongji: module("chart-bar", lead),
    home_navi_app_manage: module("squares-four", lead),

    // home: quick operations and scan
    home_quick_outpatient: quick("stethoscope"),
    home_quick_direct_charge: quick("shopping-bag"),
    home_quick_scan: quick("barcode"),
    home_quick_inventory_task: quick("list-checks"),
    home_quick_check: quick("clipboard-text"),
    home_scan: icon("scan", colors.black, 24),

    // kinds of messages
    message_system: module("megaphone", care),
    message_todo: module("check-square", desk),
    message_work_report: module("clipboard-text", money),
    message_income: module("chart-line-up", lead),

    // inventory
    scan: module("barcode", goods),
    inventory_scan: module("barcode", goods),
    inventory_storage_in: module("tray-arrow-down", goods),
    inventory_storage_out: module("tray-arrow-up", goods),
    inventory_exchange: module("swap", goods),
    inventory_storage_check: module("clipboard-text", goods),
    inventory_purchase: module("shopping-cart", goods),
    inventory_storage_receive: module("hand-arrow-down", goods),
    inventory_storage_loss: module("trash", goods),
    inventory_produce_out: module("flask", goods),
    inventory_goods: module("package", goods),
    inventory_medicine_chinese: module("leaf", goods),
    change_price: module("tag", goods),
    inventory_alarm: icon("warning-circle-bold", colors.Y2, 14),

    // kinds of prescription, white on a tile of their own colour
    prescription_western: icon("pill", colors.white, 24),
    prescription_infusion: icon("drop-half-bottom", colors.white, 24),
    prescription_chinese: icon("leaf", colors.white, 24),
    prescription_external: icon("needle", colors.white, 24),
    prescription_products: icon("first-aid-kit", colors.white, 24),
    prescription_template: icon("files", colors.white, 24),

    // ways to pay
    charge_pay_cash_active: module("money", money),
    charge_pay_wechat_active: module("wechat-logo", wechatGreen),
    charge_pay_alipay_active: module("scan", care),
    charge_pay_bank_card_active: module("credit-card", money),
    charge_pay_health_card_active: module("identification-card", care),
    charge_pay_vip_card_active: module("crown-simple", money),
    charge_pay_wechat_bank_card: module("cardholder", wechatGreen),
    charge_pay_coupon: module("ticket", money),
    charge_pay_meituan: module("shopping-bag", money),
    charge_pay_dianping: module("star", money),
    charge_pay_koubei: module("storefront", money),
    charge_pay_nuomi: module("tag", money),
    charge_pay_lakala: module("calculator", money),
    charge_pay_lianlian: module("link", money),
    charge_pay_fubei: module("wallet", money),
    charge_pay_shouqian: module("hand-coins", money),
    charge_pay_method_selected: icon("chosen", colors.mainColor, 20),
    charge_abnormal: icon("warning-circle", colors.Y2, 20),

    // the clinic's own payment channel
    yhsq: module("seal-check", money),
    fld: module("percent", money),
    jssk: module("lightning", money),
    yzs: module("gift", money),
    yhsq_ad: module("seal-check", money),
    fld_ad: module("percent", money),
    zdrz_ad: module("lightning", money),
    mfkt_ad: module("gift", money),

    // state of money and goods
    charge_item_status_uncharge: tag("待收费", colors.Y2, colors.Y4),
    charge_item_status_part_charged: tag("部分收", colors.Y2, colors.Y4),
    charge_status_charged: tag("已收费", colors.T2, colors.whiteSmoke),
    charge_item_status_part_refund: tag("部分退", colors.R2, redTint),
    charge_item_status_refund: tag("已退费", colors.R2, redTint),
    charge_back: tag("已退单", colors.R2, redTint),
    returned: tag("已退", colors.R2, redTint, 30),
    execute_status_executed: tag("已执行", colors.T2, colors.whiteSmoke),
    infectious_diseases: tag("传染病", colors.R2, redTint, 57, glyph("warning-circle-bold", colors.R2, 12, 4, 3)),
    plus_tag: picture(
      16,
      16,
      `<rect width="16" height="16" rx="3" fill="${colors.Y4}"/>${lettering("加", colors.Y2, 12, 2, 2)}`,
    ),

    // patients and staff
    user_avatar_male: avatar("user", colors.malePatientColor),
    user_avatar: avatar("user", colors.T3),
    user_avatar_female: avatar("user", colors.femalePatientColor),
    avatar_doctor: avatar("stethoscope", colors.mainColor),
    charge_invoice_patient_member: icon("crown-simple-bold", colors.Y2, 16),
    patient_trace_outpatient: module("stethoscope", care),
    patient_trace_charge: module("cash-register", money),
    patient_trace_reg: module("ticket", desk),
    patient_trace_revisit: module("phone-call", care),
    patient_trace_hospital: module("bed", care),
    execute_history: icon("clock-counter-clockwise", colors.black, 24),

    // nothing to show
    search_empty: empty("tray"),
    search_empty_v2: empty("magnifying-glass"),
    widget_no_network: empty("wifi-slash"),
    online_doctor_hint: empty("chats-circle"),

    // waiting and results; dark boxes tint these white
    loading: spinner,
    image_dlg_success: icon("check-circle", colors.G2, 42),
    image_dlg_fail: icon("warning-circle", colors.R2, 42),

    // marks and small actions
    selected: icon("chosen", colors.mainColor, 16),
    cross_circle: icon("x-circle-fill", colors.P1, 18),
    delete_circle_grey: picture(
      22,
      22,
      `<circle cx="11" cy="11" r="11" fill="${colors.P5}"/>${glyph("x-bold", colors.T2, 12, 5, 5)}`,
    ),
    direction_down: icon("arrow-down-bold", colors.T3, 14),
    "b-copy-line": icon("copy", colors.mainColor, 18),
    "info-fill": icon("info-fill", colors.Y2, 24),
    pharmacy_trash: icon("arrow-u-up-left", colors.T2, 22),
    voice_left1: icon("speaker-simple-none", colors.T1, 24),
    voice_left2: icon("speaker-simple-low", colors.T1, 24),
    voice_left3: icon("speaker-simple-high", colors.T1, 24),
    picker_camera: picture(56, 56, glyph("camera", colors.T2, 28, 14, 14)),
    picker_gallery: picture(56, 56, glyph("image", colors.T2, 28, 14, 14)),

    // sharing
    share_btn: icon("share-network", colors.black, 24),
    share_wx: module("wechat-logo", wechatGreen),
    share_members: module("users", care),
    doctor_share_card_bg: backdrop(
      295,
      140,
      `<g opacity="0.08">${glyph("stethoscope-thin", colors.mainColor, 132, 152, 4)}</g>`,
    ),

    // sign-in and brand
    login_log: picture(72, 72, brandTile(72, colors.mainColor)),
    login_log_v2: picture(
      72,
      104,
      `${brandTile(72, colors.mainColor)}${lettering("Brisko", colors.T1, 22, (72 - letteringWidth("Brisko", 22)) / 2, 82)}`,
    ),
    login_password: module("device-mobile", care),
    login_wechat: module("wechat-logo", wechatGreen),
    login_circle_sign: icon("chosen", colors.mainColor, 16),
    login_wave: picture(
      375,
      120,
      `<path fill="${colors.mainColor_08}" d="M0 44C70 4 130 4 200 34S320 66 375 30V120H0Z"/><path fill="${colors.theme4}" fill-opacity="0.35" d="M0 82C60 54 120 62 190 84S310 104 375 72V120H0Z"/>`,
      3,
    ),
    home_logo: picture(102, 14, `${brandTile(14, colors.T3, 19)}${lettering("Brisko", colors.T3, 16, 38, -1)}`),

    // behind the head of a page
    self_user_bg: backdrop(375, 160),
    statistics_bg: backdrop(375, 240),
  };
}
