/*
 * Plays a scripted film of race shots and text cards, cut to the beat of its music. Play notes the
 * settings and music of the moment and starts Run, which has FilmStage build each race and then
 * shows shot after shot, with WaitForBeat keeping time through m_next_cut. Whether the script runs
 * out or is missing, Stop is called or the object is destroyed, the way out is End, which restores
 * what was noted and reports to the caller once.
 */
using System.Collections;
using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>The film before a new player's first race: machines on three courses, a few words, and the title. A flick upwards ends it;
/// taps don't, as who sees cars jump taps at them.</summary>
public sealed class OpeningFilm : Component, IFilm
{
    private const string ASSET_PATH = "Race/Film/OpeningFilm",
        SCRIPT = "Opening";
    private const int FRAME_RATE = 60,
        SILENCE = -1,
        TITLE_BEATS = 3;

    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private RawImage m_picture = null!;

    [SceneData]
    private GameObject m_caption_plate = null!;

    [SceneData]
    private Label m_caption = null!,
        m_card_text = null!;

    private FilmStage? m_stage;
    private Action<bool>? m_on_end;
    private Action<Vector2>? m_on_flick;
    private ApplicationSettings.RestoreSettings? m_settings;
    private int m_music;
    private double m_next_cut;

    /// <summary>Opens the film over the current screen.</summary>
    public static SceneRequest? Open(SceneObject scene, Action? on_finished = null) =>
        scene.OpenScene(
            SceneID.MovieDialog,
            new MovieDialogScene.SceneArgs
            {
                MovieID = URLList.Destination.PlayMovie,
                InitialVolume = 100,
                OnFinished = on_finished,
            }
        );

    /// <summary>The address that films are asked for leads to this one.</summary>
    public static IFilm? Find(string address) =>
        address.StartsWith(URLList.Load().GetURL(URLList.Destination.PlayMovie), StringComparison.Ordinal)
            ? Widget.Make<OpeningFilm>(ASSET_PATH)
            : null;

    public void Play(Transform place, Action<bool> on_end, Action<Vector2> on_flick)
    {
        Transform.SetParent(place, keepWorldPlacement: false);
        m_on_end = on_end;
        m_on_flick = on_flick;
        // Settings and music are noted before ApplyFPS and Run change them, as End restores from
        // these fields.
        m_settings = ApplicationSettings.Capture();
        m_music = SoundUtility.GetCurrentBgmID();
        ApplicationSettings.ApplyFPS(FRAME_RATE);
        m_animator.IsUnscaled = true; // the races go at a pace of their own
        if (FilmScript.Load(SCRIPT) is { } script)
            StartRoutine(Run(script));
        else
            End(true);
    }

    public void Stop() => End(false);

    public void OnFlick(Vector2 way) => m_on_flick?.Invoke(way);

    protected override void OnDestroyed() => End(false);

    private void End(bool is_error)
    {
        // The callback doubles as the mark of a running film. It is cleared before anything else,
        // so when on_end leads to Stop or to destruction, the second End returns here; so does one
        // before Play.
        if (m_on_end is not { } on_end)
            return;
        m_on_end = null;
        // Run must not go on with a stage that the next step disposes of.
        StopAllRoutines();
        m_stage?.Dispose();
        m_picture.Texture = null;
        ApplicationSettings.Restore(m_settings);
        SoundUtility.PlayBGM(m_music);
        on_end(is_error);
    }

    private IEnumerator Run(FilmScript script)
    {
        SoundUtility.PlayBGM(SILENCE);
        m_stage = new FilmStage();
        m_picture.Texture = m_stage.Picture;
        string race = "";
        for (int i = 0; i < script.shots.Length; i++)
        {
            FilmShot shot = script.shots[i];
            // RaceFrom looks past cards, so a race is built during the card before it. With shots
            // A, card, B, the card at 1 already builds B, and at 2 the name is unchanged and
            // nothing is loaded.
            if (script.RaceFrom(i) is { Length: > 0 } next && next != race)
            {
                if (shot.IsCard)
                    ShowCard(shot); // the next course grows behind it
                if (script.LoadRace(race = next) is { } record)
                    m_stage.Build(record);
                while (!m_stage.IsReady)
                    yield return null;
            }
            if (i == 0)
            {
                // The music and the first cut time start together, after the first race has been
                // built, so that later cuts fall on its beats.
                SoundUtility.PlayBGM(SoundID.BgmID.TVRN_BGM_Title);
                m_next_cut = App.Current.Clock.UnscaledTime;
            }
            yield return shot.IsCard ? WaitForBeat(script, shot.beats) : Show(script, shot);
        }
        End(false);
    }

    private void ShowCard(FilmShot card)
    {
        m_card_text.Text = TextTable.GetText(card.caption);
        m_animator.PlayNow("Film_Card");
    }

    private IEnumerator Show(FilmScript script, FilmShot shot)
    {
        // The time that Begin needs to settle the machines comes out of this shot's beats, since
        // the cuts are counted from the previous one.
        yield return m_stage!.Begin(shot, shot.beats * script.beat);
        m_caption_plate.SetActive(shot.caption.Length > 0);
        m_caption.Text = shot.caption.Length > 0 ? TextTable.GetText(shot.caption) : "";
        m_animator.PlayNow("Film_Shot");
        // Beats kept back for the closing animation. A shot of 8 beats changes after 7, a title
        // shot after 5.
        int last = shot.is_title ? TITLE_BEATS : 1;
        yield return WaitForBeat(script, shot.beats - last);
        m_animator.PlayNow(shot.is_title ? "Film_Title" : "Film_Caption_Out");
        yield return WaitForBeat(script, last);
    }

    /// <summary>Who is late, behind a card, comes in with a later beat.</summary>
    private IEnumerator WaitForBeat(FilmScript script, int beats)
    {
        // Counts from the last planned cut and not from now, so the odd parts of frames don't add
        // up. Unscaled time is used because the stage changes the time scale.
        m_next_cut += beats * script.beat;
        // With a beat of 0.5, a cut due at 10.0 and the clock at 11.2, it moves on to 11.5. The
        // beat has to be above 0 for this to end.
        while (m_next_cut < App.Current.Clock.UnscaledTime)
            m_next_cut += script.beat;
        while (App.Current.Clock.UnscaledTime < m_next_cut)
            yield return null;
    }
}
