/*
 * Renders the code, turns its SVG into pixels and has a barcode reader decode them, once for an
 * address and once for Chinese text.
 */
import { draw } from "@testing/draw";
import { expect, test } from "vitest";
import { prepareZXingModule, readBarcodes } from "zxing-wasm/reader";
import reader from "zxing-wasm/reader/zxing_reader.wasm?url";
import { QRCode } from "../index";

prepareZXingModule({ overrides: { locateFile: () => reader } });

test.each(["https://pay.example.com/order?id=20261226000173&sum=118.60", "处方：甘草 6g，当归 10g"])(
  "a scanner reads %s from a coloured code",
  async (content) => {
    const svg = draw(<QRCode content={content} color="#0A6CA0" />).querySelector("svg")!;
    // `outerHTML` leaves out the namespace of an inline SVG, but without it the browser won't load
    // the markup as an image.
    svg.setAttribute("xmlns", "http://www.w3.org/2000/svg");
    const picture = new Image(138, 138);
    picture.src = `data:image/svg+xml,${encodeURIComponent(svg.outerHTML)}`;
    await picture.decode();
    // The canvas is filled with black, its default colour, leaving 10 pixels on each side of the
    // code. So the reader has only the code's own white border to rely on.
    const canvas = new OffscreenCanvas(158, 158).getContext("2d")!;
    canvas.fillRect(0, 0, 158, 158);
    canvas.drawImage(picture, 10, 10, 138, 138);
    const [found] = await readBarcodes(canvas.getImageData(0, 0, 158, 158));
    expect(found?.text).toBe(content);
  },
);
