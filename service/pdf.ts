/** The hex codes of a text's characters. Written like this, nothing in the text needs escaping. */
const hex = (text: string, digits: number) =>
  Array.from({ length: text.length }, (_, at) => text.charCodeAt(at).toString(16).padStart(digits, "0")).join("");

/**
 * Digits and letters use a Latin font, because the font that a reader substitutes for the Chinese one may lack them.
 */
function textAt(x: number, y: number, size: number, text: string): string {
  const runs = [...text.matchAll(/([ -~]+)|[^ -~]+/g)].map(([run, latin]) =>
    latin ? `/Latin ${size} Tf <${hex(run, 2)}> Tj` : `/Chinese ${size} Tf <${hex(run, 4)}> Tj`,
  );
  return `BT ${x} ${y} Td ${runs.join(" ")} ET`;
}

/** A Chinese font that every PDF reader has or substitutes, so it needn't be embedded. */
const chineseFont = `<< /Type /Font /Subtype /Type0 /BaseFont /STSong-Light /Encoding /UniGB-UCS2-H /DescendantFonts [
<< /Type /Font /Subtype /CIDFontType0 /BaseFont /STSong-Light
/CIDSystemInfo << /Registry (Adobe) /Ordering (GB1) /Supplement 2 >>
/FontDescriptor << /Type /FontDescriptor /FontName /STSong-Light /Flags 6 /FontBBox [-25 -254 1000 880]
/ItalicAngle 0 /Ascent 880 /Descent -120 /CapHeight 880 /StemV 93 >> >> ] >>`;

/**
 * A PDF with one A4 page: a title and labelled values. It only contains ASCII, so its length in characters is that in
 * bytes.
 */
export function formAsPdf(title: string, rows: readonly [label: string, value: string][]): string {
  const content = [
    textAt(72, 760, 20, title),
    ...rows.flatMap(([label, value], index) => {
      const y = 710 - index * 32;
      return [textAt(72, y, 12, label), textAt(220, y, 12, value), `0.5 w 72 ${y - 11} m 523 ${y - 11} l S`];
    }),
  ].join("\n");
  const objects = [
    "<< /Type /Catalog /Pages 2 0 R >>",
    "<< /Type /Pages /Kids [3 0 R] /Count 1 >>",
    "<< /Type /Page /Parent 2 0 R /MediaBox [0 0 595 842] /Contents 4 0 R /Resources << /Font 5 0 R >> >>",
    `<< /Length ${content.length} >>\nstream\n${content}\nendstream`,
    "<< /Chinese 6 0 R /Latin << /Type /Font /Subtype /Type1 /BaseFont /Helvetica >> >>",
    chineseFont,
  ];
  let file = "%PDF-1.4\n";
  let places = "0000000000 65535 f \n";
  for (const [index, object] of objects.entries()) {
    places += `${String(file.length).padStart(10, "0")} 00000 n \n`;
    file += `${index + 1} 0 obj\n${object}\nendobj\n`;
  }
  const size = objects.length + 1;
  return `${file}xref\n0 ${size}\n${places}trailer\n<< /Size ${size} /Root 1 0 R >>\nstartxref\n${file.length}\n%%EOF\n`;
}
