/*
 * Tells a JSON writer which characters to escape: control characters below 32, the quote and the
 * backslash.
 */
using System.Buffers;
using System.Text.Encodings.Web;

namespace Tavrin.Protocol;

/// <summary>Escapes only what JSON demands; the framework's encoders also escape emoji.</summary>
internal sealed unsafe class PlainTextEncoder : JavaScriptEncoder
{
    /// <summary>
    /// Must name the same characters as WillEncode, or the search and the check would disagree.
    /// </summary>
    private static readonly SearchValues<char> s_escaped = SearchValues.Create([
        .. Enumerable.Range(0, 32).Select(i => (char)i),
        '"',
        '\\',
    ]);

    public override int MaxOutputCharactersPerInputCharacter => 6;

    public override bool WillEncode(int scalar) => scalar < 32 || scalar == '"' || scalar == '\\';

    public override int FindFirstCharacterToEncode(char* text, int length) => new ReadOnlySpan<char>(text, length).IndexOfAny(s_escaped);

    public override bool TryEncodeUnicodeScalar(int scalar, char* buffer, int length, out int written) =>
        UnsafeRelaxedJsonEscaping.TryEncodeUnicodeScalar(scalar, buffer, length, out written);
}
