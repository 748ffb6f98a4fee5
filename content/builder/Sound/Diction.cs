/*
 * Turns text into an Utterance, a run of phones with lengths, levels and rests. Read takes a whole
 * line and ReadName one name that is fitted into a given room; both pass each word to Add, which
 * gets its phones from PhonesOf, sets lengths by stress and neighbours, and leaves stops to
 * AddStop. The constructor fills both dictionaries, and later calls only look things up. A word
 * that is not listed throws, and CommentaryStep uses this to find such words early.
 */
using Tavrin.Content.Tables;

namespace Tavrin.Content.Sound;

/// <summary>Knows how words are said, and how long each of their sounds lasts.</summary>
internal sealed class Diction
{
    private const string Words = "content/sound/words.tsv";
    /// <summary>
    /// Seconds of rest at pace 1. Stop also serves a last word that has no mark.
    /// </summary>
    private const double Comma = 0.09,
        Stop = 0.17;

    private readonly Dictionary<string, Phone> m_phones;
    private readonly Dictionary<string, string> m_words;

    public Diction(Inputs inputs, IEnumerable<Statement> sounds)
    {
        m_phones = sounds.Select(Phone.Read).ToDictionary(static phone => phone.Sign);
        m_words = Tsv.Read(inputs, Words).Rows.ToDictionary(static row => row["word"], static row => row["sounds"]);
    }

    /// <param name="pace">Above 1 it takes longer.</param>
    /// <param name="room">Seconds for each name that the text leaves open.</param>
    public Utterance Read(string text, double pace, double room)
    {
        var read = new Utterance();
        read.Wait(0.02);
        string[] words = text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        for (int i = 0; i < words.Length; i++)
        {
            // Only letters and inner apostrophes are left, so "well-known" is looked up as
            // "wellknown". A lone dash becomes empty and makes no sound, but can still end the
            // text with a rest.
            string word = new string([.. words[i].ToLowerInvariant().Where(static c => char.IsAsciiLetter(c) || c == '\'')]).Trim('\'');
            char mark = words[i].Trim('"')[^1];
            bool isEnd = i == words.Length - 1 || mark is '.' or '!' or '?' or ',' or ':' or ';';
            // The open name is the brace and the two characters after it, as in "{0}", so its
            // number must have one digit. Nothing else in that word is spoken.
            if (words[i].IndexOf('{') is >= 0 and var name)
                read.Leave(words[i].Substring(name, 3), room);
            else if (word.Length > 0)
                Add(read, word, pace, isEnd);
            if (isEnd)
                read.Rest(mark, (mark == ',' ? Comma : Stop) * pace);
        }
        return read;
    }

    /// <summary>One name, as long as the room that lines leave for it.</summary>
    public Utterance ReadName(string name, double pace, double room)
    {
        // No marks are stripped here, unlike in Read: each part between single spaces must be in
        // the word list as it stands.
        var read = new Utterance();
        foreach (string word in name.ToLowerInvariant().Split(' '))
            Add(read, word, pace, isEnd: false);
        read.Fit(room);
        return read;
    }

    private void Add(Utterance read, string word, double pace, bool isEnd)
    {
        List<(Phone Phone, bool IsStressed)> phones = PhonesOf(word);
        // From here on the sounds of a word that ends a phrase are drawn out. Without a vowel this
        // is -1, which draws out the whole word.
        int lastVowel = phones.FindLastIndex(static one => one.Phone.Kind == PhoneKind.Vowel);
        for (int i = 0; i < phones.Count; i++)
        {
            (Phone phone, bool isStressed) = phones[i];
            Phone? before = i > 0 ? phones[i - 1].Phone : null,
                after = i + 1 < phones.Count ? phones[i + 1].Phone : null;
            double length = phone.Seconds * pace * (isEnd && i >= lastVowel ? 1.35 : 1);
            // A stressed vowel of 0.1 seconds before "t", in a word that ends a phrase, lasts 0.1
            // * 1.35 * 1.1 * 0.8 = 0.119 seconds at pace 1.
            if (phone.Kind == PhoneKind.Vowel)
            {
                // Shorter before "t" than before "d": that is how one hears which it is.
                length *= (isStressed ? 1.1 : 0.72) * (after is { Kind: PhoneKind.Stop or PhoneKind.Hiss, HasVoice: false } ? 0.8 : 1);
                // Must come before the vowel is added, as Length still marks where the vowel
                // begins.
                if (isStressed)
                    read.Accent(read.Length + length * 0.4);
                read.Add(phone, length, isStressed ? 0 : -2.5);
            }
            else if (phone.Kind == PhoneKind.Stop)
                AddStop(read, phone, before, after, length, pace);
            else
                read.Add(phone, length, phone.Voice, phone.Breath, phone.Noise);
        }
    }

    /// <summary>The mouth is closed, then it bursts open; before a vowel breath follows.</summary>
    private void AddStop(Utterance read, Phone phone, Phone? before, Phone? after, double length, double pace)
    {
        read.Add(phone, length, phone.Voice);
        // This long burst stretches with the pace, while the short ones below have fixed lengths.
        // Before another stop there is no burst at all.
        if (phone.Sign is "C" or "J")
            read.Add(phone, 0.06 * pace, phone.HasVoice ? -14 : Phone.Silent, noise: phone.Noise);
        else if (after?.Kind != PhoneKind.Stop)
        {
            bool isBeforeVowel = after?.Kind is PhoneKind.Vowel or PhoneKind.Glide;
            read.Add(phone, phone.Sign is "k" or "g" ? 0.018 : 0.011, Phone.Silent, noise: phone.Noise - (isBeforeVowel ? 0 : 1));
            // A phone with breath gets it in "top" but not in "stop", where "s" stands before it.
            if (phone.HasBreath && isBeforeVowel && before?.Sign != "s")
                read.Add(m_phones["h"], 0.06, Phone.Silent, phone.Breath, phone.Noise - 16);
        }
    }

    private List<(Phone Phone, bool IsStressed)> PhonesOf(string word)
    {
        string sounds = m_words.GetValueOrDefault(word) ?? throw new ContentException(Words, 0, $"how is \"{word}\" said?");
        var phones = new List<(Phone, bool)>();
        bool isStressed = false;
        for (int i = 0; i < sounds.Length; i++)
        {
            // A stress mark holds for the next phone only, so it must stand right before its
            // vowel, not before the syllable.
            if (sounds[i] is '\'' or '.')
            {
                isStressed = sounds[i] == '\'';
                continue;
            }
            // Signs of two letters win over those of one. A "." between two letters keeps them
            // apart, and a sign that is not known throws.
            if (i + 1 < sounds.Length && m_phones.TryGetValue(sounds.Substring(i, 2), out Phone? phone))
                i++;
            else
                phone = m_phones[sounds[i].ToString()];
            phones.Add((phone, isStressed));
            isStressed = false;
        }
        return phones;
    }
}
