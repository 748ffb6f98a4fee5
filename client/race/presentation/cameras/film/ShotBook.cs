using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>The director's shots, the better ones first.</summary>
internal static class ShotBook
{
    private static readonly Shot[] s_sides =
    [
        new("nose", new(0.02f, 0.10f, 0.56f), new(-0.01f, 0.105f, 0.42f), 52, 1.6f),
        new("tail", new(0.02f, 0.12f, -0.42f), new(0, 0.10f, -0.33f), 66, 1.4f),
        new("shoulder", new(0.14f, 0.18f, 0.48f), new(0.115f, 0.14f, 0.36f), 54, 1.6f),
        new("overtaken", new(0.24f, 0.26f, 0.55f), new(0.22f, 0.24f, -0.30f), 58, 1.4f),
        new("flank", new(0.26f, 0.28f, 0.30f), new(0.20f, 0.24f, 0.05f), 56, 1.4f),
        new("duel", new(0.07f, 0.25f, 0.54f), new(0.04f, 0.20f, 0.43f), 60, 1.8f),
        new("crane", new(0.06f, 0.40f, 0.50f), new(0.03f, 0.22f, 0.42f), 52, 1.6f),
    ];

    /// <summary>Long lenses draw a wide gap together: back to who follows a leader, and forward to whom one hunts.</summary>
    private static readonly Shot[] s_gaps =
    [
        Gap(new(0.03f, 0.22f, 1.5f), new(0, 0.18f, 1.2f)),
        Gap(new(0.03f, 0.30f, -1.4f), new(0, 0.26f, -1.2f)),
        Gap(new(0.10f, 0.50f, 1.3f), new(0.04f, 0.42f, 1.1f)),
        Gap(new(0.10f, 0.50f, -1.3f), new(0.04f, 0.42f, -1.1f)),
        Gap(new(0.25f, 0.75f, 1.1f), new(0.10f, 0.65f, 1.0f)),
        Gap(new(0.25f, 0.75f, -1.1f), new(0.10f, 0.65f, -1.0f)),
    ];

    private static Shot Gap(Vector3 from, Vector3 to) => new("gap", from, to, 52, 1.7f) { Shown = 0.36f, Reach = 6 };

    /// <summary>To cut away from the chase: each from both sides, first held longer.</summary>
    public static readonly Shot[] OnTheWay =
    [
        .. s_gaps
            .Concat(s_sides)
            .SelectMany(static shot =>
                (Shot[])
                    [shot with { Seconds = shot.Seconds * 1.4f }, shot.Mirrored with { Seconds = shot.Seconds * 1.4f }, shot, shot.Mirrored]
            ),
    ];

    /// <summary>Over the machine's own lane: farther aside the lens would run into a post of the gate.</summary>
    public static readonly Shot[] AtTheStart =
    [
        Start(new(0.04f, 0.13f, 0.60f), new(0.05f, 0.15f, 0.46f)),
        Start(new(-0.04f, 0.13f, 0.60f), new(-0.05f, 0.15f, 0.46f)),
        Start(new(0.02f, 0.14f, 0.60f), new(0, 0.12f, 0.42f)),
        Start(new(0, 0.20f, 0.43f), new(0, 0.18f, 0.36f)),
        Start(new(0.04f, 0.34f, 0.55f), new(0, 0.20f, 0.40f)),
        Start(new(0.04f, 0.20f, -0.55f), new(0, 0.17f, -0.44f)),
    ];

    /// <summary>Below the word that sends the machines off.</summary>
    private static Shot Start(Vector3 from, Vector3 to) => new("start", from, to, 56, 2) { Height = 0.3f };

    /// <summary>After the race, until the machine stands still.</summary>
    public static readonly Shot[] AtRest =
    [
        Rest(new(0.07f, 0.13f, 0.40f), new(-0.04f, 0.12f, 0.32f)),
        Rest(new(0.10f, 0.24f, 0.34f), new(-0.06f, 0.22f, 0.28f)),
        Rest(new(0.03f, 0.13f, -0.40f), new(-0.03f, 0.12f, -0.34f)),
        FromAbove,
    ];

    /// <summary>Nothing can stand before it.</summary>
    public static Shot FromAbove => Rest(new(0.03f, 0.34f, 0.34f), new(-0.03f, 0.30f, 0.30f));

    private static Shot Rest(Vector3 from, Vector3 to) => new("rest", from, to, 42, 6) { Height = 0.3f, IsAtRest = true };
}
