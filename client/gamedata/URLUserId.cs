using System.Globalization;
using Tavrin.Protocol;

namespace Tavrin.Client.GameData;

/// <summary>Tells a web page who the player is.</summary>
public static class URLUserId
{
    public readonly record struct Token(string Text, string Date, string Time, string Random);

    public static Token Encrypt(string contact_id, string salt, string stored_key)
    {
        DateTime now = App.Current.Clock.Now.LocalDateTime; // the page reads the same moment from the address
        string date = now.ToString("yyyyMMdd", CultureInfo.InvariantCulture),
            time = now.ToString("HHmm", CultureInfo.InvariantCulture),
            random = MathUtility.Random.Next(10000).ToString("D4", CultureInfo.InvariantCulture);
        return new Token(new PageUser(salt, stored_key, date, time, random).Write(contact_id), date, time, random);
    }
}
