/*
 * Takes four pictures of each shot that a film's script lists, and passes over its cards. The
 * script is read twice from one text, for the races and for the shots. A shot whose race differs
 * from the one before has it computed and loaded; then the machines are set on their paths, settle
 * for a moment, and the camera plays the shot while frames run. Shots of one race that follow each
 * other share one load, so their order in the script decides how often a race is built.
 */
using System.Text.Json;
using Tavrin.Client.Race;
using Tavrin.Engine;
using Tavrin.Protocol;
using Tavrin.Racing;

namespace Tavrin.Game.Showing;

/// <summary>Plays a film's list of shots and keeps pictures of each.</summary>
public sealed class FilmRun(App app, string file, string pictures)
{
    private sealed record Race(string Name, int Course, ulong Seed, string[] Machines);

    /// <summary>
    /// Takes only the races out of the script: the serializer passes over members that it finds no
    /// property for.
    /// </summary>
    private sealed record Film(Race[] Races);

    public int Run()
    {
        string text = File.ReadAllText(file);
        // The Web options match names whatever their case, so "races" in the file finds Races.
        Race[] races = JsonSerializer.Deserialize<Film>(text, JsonSerializerOptions.Web)!.Races;
        FilmScript film = Json.Read<FilmScript>(text)!;
        Directory.CreateDirectory(pictures);
        app.Start();
        app.Clock.TargetFrameRate = 60;
        RaceAssetBundleAdapter.IsDirectResources = true;
        RaceManager manager = RaceDirector.Create();
        bool built = false;
        manager.OnFinishedBuildRaceData += () => built = true;
        string now = "";
        foreach (FilmShot part in film.shots)
        {
            if (part.IsCard)
                continue;
            // A race that returns after another one is loaded anew, as only the last name is
            // remembered.
            if (now != part.race)
            {
                now = part.race;
                Race race = races.First(row => row.Name == now);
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
            // Lanes count from 1. Each machine starts earlier by the time that the loop below lets
            // pass, so it stands at its place when the shot begins: into 1.0 with a gap of 0.2
            // starts at 0.65.
            for (int lane = 1; lane <= manager.GetMachineCount(); lane++)
                manager.GetRailController(lane)!.StartAt(part.piece, part.into - Settling - part.GapOf(lane));
            // The settling is counted on the scaled clock, so a time scale left by the shot before
            // must go first.
            RaceUtility.ResetTimeScale();
            for (double settled = app.Clock.Time + Settling; app.Clock.Time < settled; )
                app.RunFrame();
            var shot = part.ToShot(manager.GetRailController(part.lane)!.Path, part.beats * film.beat);
            manager.GetComponent<CameraController>()!.Play(shot, part.lane, part.pace);
            double begun = app.Clock.UnscaledTime;
            for (int i = 0; i < 4; i++)
            {
                // The pictures lie a quarter into each fourth of the shot: for 4 seconds at 0.25,
                // 1.25, 2.25 and 3.25. They are timed on the unscaled clock, so a change of the
                // race's time scale doesn't move them.
                double until = begun + shot.Seconds * (i + 0.25f) / 4;
                RaceUtility.RaceMainCamera!.Enabled = false;
                while (app.Clock.UnscaledTime < until - 0.06)
                    app.RunFrame();
                // The race camera rests between pictures and draws only the last 0.06 seconds,
                // three or four frames at 60 a second, so that the window holds a fresh picture
                // when it is read.
                RaceUtility.RaceMainCamera!.Enabled = true;
                while (app.Clock.UnscaledTime < until)
                    app.RunFrame();
                // Two shots of the same name write the same files, and the later one stays.
                File.WriteAllBytes(
                    Path.Combine(pictures, $"{part.name}-{i}.png"),
                    Pictures.EncodePng(app.Drawing.ReadWindow(), app.Window.Width, app.Window.Height)
                );
            }
        }
        return 0;
    }
}
