#!/usr/bin/python3
"""Checks that every Japanese text of the code has an English row, and that every row is valid and used somewhere.

    check_texts.py [ROOT]     prints errors as FILE:LINE: TEXT and ends with 1
"""
import pathlib
import re
import sys

JAPANESE = re.compile("[\u3040-\u30ff\u3400-\u9fff\uff66-\uff9f]")
LITERAL = re.compile(r'R"\((.*?)\)"|"((?:[^"\\\n]|\\.)*)"|//[^\n]*|/\*.*?\*/|\'(?:[^\'\\]|\\.)\'', re.S)
TAG = re.compile(r"</?(?:co|si|st|bl|bo|pic|po|br)\b[^>]*>")
PLACEHOLDER = re.compile(r"<\d+>")
ESCAPES = {"n": "\n", "t": "\t", "b": "\b", "r": "\r", "0": "\0"}


def unescape(text):
    return re.sub(r"\\(.)", lambda m: ESCAPES.get(m[1], m[1]), text)


def literals(source):
    """Returns (line, text) of each string in a C++ source. Adjacent strings are joined."""
    text, start, end = None, 0, 0
    for match in LITERAL.finditer(source):
        raw, plain = match[1], match[2]
        if raw is None and plain is None:
            continue
        part = raw if raw is not None else unescape(plain)
        if text is not None and not source[end : match.start()].strip():
            text += part
        else:
            if text is not None:
                yield source.count("\n", 0, start) + 1, text
            text, start = part, match.start()
        end = match.end()
    if text is not None:
        yield source.count("\n", 0, start) + 1, text


def key(text):
    """Returns the same key for all variants of a text that the game's search treats as equal."""
    return text.replace("\r\n", "<br>").replace("\n", "<br>").replace("\\", "¥")


def check(root):
    faults, rows = [], {}
    for path in sorted((root / "content/texts").glob("*.tsv")):
        labels = path.name == "labels.tsv"
        for number, line in enumerate(path.read_text("utf-8").split("\n"), 1):
            if not line or line.startswith("#"):
                continue
            where = f"{path.relative_to(root)}:{number}"
            cells = line.split("\t")
            if len(cells) != 2 or not cells[0]:
                faults.append(f"{where}: a Japanese text, one tab and its English are needed")
                continue
            japanese, english = (cell.replace("\\n", "\n") for cell in cells)
            if JAPANESE.search(english):
                faults.append(f"{where}: Japanese in the English text: {english}")
            unknown = set(PLACEHOLDER.findall(english)) - set(PLACEHOLDER.findall(japanese))
            if unknown:
                faults.append(f"{where}: {min(unknown)} stands only in the English text")
            for name in ("co", "si", "st", "bo"):
                if english.count(f"<{name}=") != english.count(f"</{name}>"):
                    faults.append(f"{where}: <{name}=…> and </{name}> do not match")
            known = rows.setdefault((labels, key(japanese)), (english, where))
            if known[0] != english:
                faults.append(f"{where}: {known[1]} translates it as {known[0]!r}")

    known = {text for _, text in rows}
    builtin = root / "src/language/builtin_texts.cpp"
    known |= {key(text) for _, text in literals(builtin.read_text("utf-8"))}
    for path in (root / "content/texts").glob("*.txt"):
        known |= {key(line.replace("\\n", "\n")) for line in path.read_text("utf-8").split("\n")}
    texts = set()
    for path in sorted((root / "src").rglob("*")):
        if path.suffix not in (".cpp", ".h") or path == builtin:
            continue
        for line, text in literals(path.read_text("utf-8")):
            texts.add(key(text).replace("\t", "¥t"))
            if not JAPANESE.search(text) or key(text) in known:
                continue
            # A list of words is looked up word by word.
            words = [word.strip() for word in text.split("\t")]
            if all(key(word) in known or not JAPANESE.search(word) for word in words):
                continue
            faults.append(f"{path.relative_to(root)}:{line}: no English for: {text!r}")

    everything = "\n".join(texts)  # some texts are part of a longer one
    for (_, text), (_, where) in rows.items():
        if text not in texts and text not in everything:
            faults.append(f"{where}: no code shows this text")
    return faults


if __name__ == "__main__":
    here = pathlib.Path(sys.argv[1] if len(sys.argv) > 1 else __file__).resolve()
    found = check(here if here.is_dir() else here.parents[2])
    print("\n".join(found) or "every text has its English")
    sys.exit(bool(found))
