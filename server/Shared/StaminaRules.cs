namespace Tavrin.Server;

/// <summary>Stamina is kept as a value at a moment; what it is now follows from the time since.</summary>
public static class StaminaRules
{
    public const int ItemId = 60300600;

    /// <summary>Is gone with the day on which it was given.</summary>
    public const int DayItem = 52000300;
    public const int Most = 999;
    private const int Interval = 300;

    public static int Max(int level) => Math.Min(99, 60 + level);

    public static List<SimpleItem> Price(int amount) =>
        amount <= 0
            ? []
            :
            [
                new SimpleItem
                {
                    itemId = ItemId,
                    quantity = amount,
                    rarity = 1,
                },
            ];

    public static int Now(PlayerDocument player, long now)
    {
        StaminaValue stamina = player.Stamina;
        int max = Max(player.Level);
        return stamina.Value >= max ? stamina.Value : (int)Math.Min(max, stamina.Value + Math.Max(0, now - stamina.At) / Interval);
    }

    /// <summary>After a date that was wrong, stamina would wait for that date before it grows again.</summary>
    public static void Mend(PlayerDocument player, long now)
    {
        if (player.Stamina.At > now)
            player.Stamina = player.Stamina with { At = now };
    }

    /// <summary>Adds or, below 0, takes.</summary>
    public static void Add(PlayerDocument player, int amount, long now)
    {
        Mend(player, now);
        int max = Max(player.Level);
        int before = Now(player, now);
        int after = Math.Clamp(before + amount, 0, Most);
        // The part of an interval that has passed isn't lost while stamina is still growing.
        long at = before < max && after < max ? now - (now - player.Stamina.At) % Interval : now;
        player.Stamina = new StaminaValue(after, at);
    }

    /// <summary>Up to the maximum; what is above it stays.</summary>
    public static void Fill(PlayerDocument player, long now) => Add(player, Math.Max(0, Max(player.Level) - Now(player, now)), now);

    public static Stamina Record(PlayerDocument player, long now)
    {
        int max = Max(player.Level);
        int value = Now(player, now);
        return new Stamina
        {
            currentStamina = value,
            staminaMax = max,
            exceededStaminaMax = Math.Max(0, value - max),
            intervalSecondForRecoverStaminaOne = Interval,
            fullyRecoverTime = value >= max ? now : player.Stamina.At + (max - player.Stamina.Value) * (long)Interval,
        };
    }
}
