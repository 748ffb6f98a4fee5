using System.Numerics;
using Tavrin.Protocol;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Race;

/// <summary>A film that is taken from races: shot after shot, each cut on a beat of its music.</summary>
public sealed class FilmScript
{
    private const string Folder = "Race/Film/";

    /// <summary>Seconds.</summary>
    public float beat;
    public FilmShot[] shots = [];
    private string m_name = "";

    public static FilmScript? Load(string name)
    {
        if (
            App.Current.Assets.TryLoad<TextAsset>(Folder + name) is not { } text
            || Json.Read<FilmScript>(text.Text) is not { shots.Length: > 0 } script
        )
            return null;
        script.m_name = name;
        return script;
    }

    public RaceResultRecord? LoadRace(string race) =>
        App.Current.Assets.TryLoad<TextAsset>($"{Folder}{m_name}/{race}") is { } text ? Json.Read<RaceResultRecord>(text.Bytes) : null;

    /// <summary>The race of the first shot from a place in the list on; cards have none.</summary>
    public string RaceFrom(int shot) => shots.Skip(shot).FirstOrDefault(static next => next.race.Length > 0)?.race ?? "";
}

/// <summary>One shot, or a card with a line of text when it names no race.</summary>
public sealed class FilmShot
{
    private const float PaintedLine = 0.45f;

    public string name = "",
        race = "",
        caption = "";
    public int beats,
        lane;

    /// <summary>Where it begins: a piece, counted through all laps, and seconds after it.</summary>
    public int piece;
    public float into;

    /// <summary>Seconds that each lane is behind.</summary>
    public float[] gaps = [];

    /// <summary>Of time.</summary>
    public float pace = 1;
    public float[] from = [],
        to = [];
    public float field,
        height,
        shown;

    /// <summary>The eye stands at the painted line before this piece; 0 = it rides along.</summary>
    public int line;

    /// <summary>Ends in the title's picture.</summary>
    public bool is_title;

    public bool IsCard => race.Length == 0;

    public float GapOf(int lane_no) => lane_no <= gaps.Length ? gaps[lane_no - 1] : 0;

    public Shot ToShot(LanePath path, float seconds) =>
        new(name, Place(from), Place(to), field, seconds)
        {
            Height = height,
            Shown = shown,
            Stand = line > 0 ? path.DistanceOf(line, 0) + PaintedLine : null,
        };

    private static Vector3 Place(float[] v) => v.Length < 3 ? Vector3.Zero : new Vector3(v[0], v[1], v[2]);
}
