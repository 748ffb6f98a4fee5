using System.Numerics;
using System.Text.Json;
using Tavrin.Client.Race;
using Tavrin.Engine;
using Tavrin.Racing;

namespace Tavrin.Game.Showing;

/// <summary>Plays a film's list of shots and keeps pictures of each.</summary>
public sealed class FilmRun(App app, string file, string pictures)
{
    private sealed record Race(int Course, ulong Seed, string[] Machines);

    private sealed record Part(
        string Name,
        string Race,
        int Beats,
        int Lane,
        int Piece,
        float Into,
        float[]? Gaps,
        float Pace,
        float[]? From,
        float[]? To,
        float Field,
        float Height,
        int? Line,
        float Shown,
        string? Caption,
        string? Picture
    );

    private sealed record Film(float Beat, Dictionary<string, Race> Races, Part[] Shots);

    public int Run()
    {
        Film film = JsonSerializer.Deserialize<Film>(
            File.ReadAllText(file),
            new JsonSerializerOptions
            {
                PropertyNameCaseInsensitive = true,
                AllowTrailingCommas = true,
                ReadCommentHandling = JsonCommentHandling.Skip,
            }
        )!;
        app.Start();
        app.Clock.TargetFrameRate = 60;
        RaceAssetBundleAdapter.IsDirectResources = true;
        RaceManager manager = RaceDirector.Create();
        bool built = false;
        manager.OnFinishedBuildRaceData += () => built = true;
        string now = "";
        foreach (Part part in film.Shots)
        {
            if (part.From is null)
                continue;
            if (now != part.Race)
            {
                now = part.Race;
                Race race = film.Races[now];
                ComputedRace computed = ExampleRace.Run(race.Course, race.Seed, race.Machines, startLane: 1);
                built = false;
                manager.LoadCourseAndRace(computed.Record, 0, computed.OwnLane);
                while (!built)
                    app.RunFrame();
                manager.RestoreForReplay();
                manager.ReadyRace();
                manager.SetupOfFinal();
                manager.GetCourse().SuspendStartSection();
            }
            // The machines settle on their lanes, and old trails fade, before anybody looks.
            const float Settling = 0.15f;
            for (int lane = 1; lane <= manager.GetMachineCount(); lane++)
                manager
                    .GetRailController(lane)!
                    .StartAt(part.Piece, part.Into - Settling - (part.Gaps is { } gaps && lane <= gaps.Length ? gaps[lane - 1] : 0));
            RaceUtility.ResetTimeScale();
            for (double settled = app.Clock.Time + Settling; app.Clock.Time < settled; )
                app.RunFrame();
            Vector3 V(float[] v) => new(v[0], v[1], v[2]);
            var shot = new Shot(part.Name, V(part.From), V(part.To ?? part.From), part.Field, part.Beats * film.Beat)
            {
                Height = part.Height,
                Shown = part.Shown,
            };
            if (part.Line is { } line)
                shot = shot with { Stand = manager.GetRailController(part.Lane)!.Path.DistanceOf(line, 0) + 0.45f };
            manager.GetComponent<CameraController>()!.Play(shot, part.Lane, part.Pace);
            double begun = app.Clock.UnscaledTime;
            for (int i = 0; i < 4; i++)
            {
                double until = begun + shot.Seconds * (i + 0.25f) / 4;
                RaceUtility.RaceMainCamera!.Enabled = false;
                while (app.Clock.UnscaledTime < until - 0.06)
                    app.RunFrame();
                RaceUtility.RaceMainCamera!.Enabled = true;
                while (app.Clock.UnscaledTime < until)
                    app.RunFrame();
                File.WriteAllBytes(
                    Path.Combine(pictures, $"{part.Name}-{i}.png"),
                    Pictures.EncodePng(app.Drawing.ReadWindow(), app.Window.Width, app.Window.Height)
                );
            }
        }
        return 0;
    }
}
