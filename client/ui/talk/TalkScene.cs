/*
 * Runs one talk as a scene of its own. OnInitializeEnd reads the Arg, sets up background, skip
 * button and stand, and starts the AdventurePlayer with the pages. From then on OnUpdate polls the
 * player: it shows the tap image while the player waits, lets the back key stand in for a tap, and
 * calls SkipAll once the player has ended. SkipAll is the common way out, for an empty talk as
 * well, and m_is_end lets it close the scene only once.
 */
using System.Numerics;

namespace Tavrin.Client.Ui;

/// <summary>A story told over whatever stands below. It closes itself after the last page.</summary>
[SceneBehaviour]
public sealed class TalkScene : Component
{
    public enum BackgroundTypes
    {
        /// <summary>
        /// Being the first value, it is what an Arg has when nobody sets a type.
        /// </summary>
        Full,
        Partial,
        None,
    }

    public enum Stands
    {
        Story,
        LessonBottom,
        LessonTop,
    }

    public sealed class Arg
    {
        public string? Text { get; set; }

        /// <summary>One page each; comes before <see cref="Text"/>.</summary>
        public List<string>? Texts { get; set; }
        public AdventureDescription? Description { get; set; }
        public BackgroundTypes BackgroundType { get; set; }
        public bool IsEnabledSkip { get; set; }

        /// <summary>A window follows: what stands below doesn't light up in between.</summary>
        public bool LeadsToWindow { get; set; }

        /// <summary>A lesson leaves the screen in view: a small figure, little shade, and at the top when what it speaks of is at the
        /// bottom.</summary>
        public Stands Stand { get; set; }

        /// <summary>
        /// The setters return the Arg itself so that calls can be chained. Texts isn't cleared
        /// here, and a list with entries still wins over this text.
        /// </summary>
        public Arg SetText(string text)
        {
            Text = text;
            return this;
        }

        public Arg SetTexts(List<string> texts)
        {
            Texts = texts;
            return this;
        }

        public Arg SetBackGgoundType(BackgroundTypes type)
        {
            BackgroundType = type;
            return this;
        }

        public Arg EnableSkip()
        {
            IsEnabledSkip = true;
            return this;
        }

        public Arg SetStand(Stands stand)
        {
            Stand = stand;
            return this;
        }

        public Arg DisableSkip()
        {
            IsEnabledSkip = false;
            return this;
        }
    }

    [SceneData]
    private AdventurePlayer m_adv_player = null!;

    [SceneData]
    private GameObject m_tap_image = null!,
        m_skip_button = null!,
        m_background_full = null!,
        m_background_partial = null!;

    [SceneData]
    private RectTransform m_stand = null!,
        m_figure = null!;

    [SceneData]
    private GameObject m_shade = null!;

    private const float SMALL_FIGURE = 400,
        FIGURE_LEFT = -300,
        TOP = 1000,
        LIGHT_SHADE = 0.35f;

    /// <summary>Letters a second: as fast as one reads.</summary>
    private const float MESSAGE_SPEED = 30;

    private SceneObject m_scene_object = null!;
    /// <summary>
    /// True until OnInitializeEnd has stored the scene object, because SkipAll needs that object to
    /// close and does nothing while this is set.
    /// </summary>
    private bool m_is_end = true,
        m_leads_to_window;

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene, object?[] args)
    {
        m_scene_object = scene;
        m_is_end = false;
        m_adv_player.MessageSpeed = MESSAGE_SPEED;
        // Opened without an Arg, the scene gets an empty one, finds no text and closes at once.
        Arg arg = args.Length > 0 && args[0] is Arg given ? given : new Arg();
        m_leads_to_window = arg.LeadsToWindow;
        if (arg.BackgroundType == BackgroundTypes.Full)
            MissionAchievementDisplay.WaitFor(this); // the story has a picture of its own
        m_background_full.SetActive(arg.BackgroundType == BackgroundTypes.Full);
        // None switches the partial background on too; only its image is made clear further down.
        m_background_partial.SetActive(arg.BackgroundType != BackgroundTypes.Full);
        m_skip_button.SetActive(arg.IsEnabledSkip);
        if (arg.Stand != Stands.Story)
            StandAside(arg.Stand == Stands.LessonTop);
        // Comes after StandAside, which gives the same image a light shade: with None, the clear
        // image has to win.
        if (arg.BackgroundType == BackgroundTypes.None && m_background_partial.GetComponent<Image>() is { } veil)
            veil.Alpha = 0;
        // An empty list counts as no list, so Text still gets its turn.
        List<string> texts =
            arg.Texts is { Count: > 0 } several ? several
            : arg.Text is { Length: > 0 } one ? [one]
            : [];
        // With a description the pages are parsed here, so that their tags can name backgrounds
        // and sounds; without one the player is given the ids.
        if (texts.Count == 0)
            SkipAll(); // nothing to tell
        else if (arg.Description is not null)
            m_adv_player.Begin(AdventureScenario.Parse(texts, arg.Description));
        else
            m_adv_player.Begin(texts);
    }

    private void StandAside(bool is_at_top)
    {
        m_shade.SetActive(false);
        if (m_background_partial.GetComponent<Image>() is { } dark)
            dark.Color = dark.Color with { A = LIGHT_SHADE };
        // Shrinking happens around the pivot and would lift the lower edge. From a height of 1000
        // with the pivot at 0.5, the edge would rise by (1000 - 400) * 0.5 = 300, so the figure
        // moves down by 300.
        float lowered = (m_figure.SizeDelta.Y - SMALL_FIGURE) * m_figure.Pivot.Y; // its lower edge stays behind the text
        m_figure.SizeDelta = new(SMALL_FIGURE, SMALL_FIGURE);
        m_figure.AnchoredPosition = new(FIGURE_LEFT, m_figure.AnchoredPosition.Y - lowered);
        if (!is_at_top)
            return;
        // Added to the present placement, so a second call would push both further up.
        m_stand.AnchoredPosition += new Vector2(0, TOP);
        m_tap_image.RectTransform!.AnchoredPosition += new Vector2(0, TOP);
    }

    protected override void OnUpdate()
    {
        m_tap_image.SetActive(m_adv_player.NeedsAdvance);
        // Only a talk whose skip button is hidden takes the back key as a tap.
        if (App.Current.Input.IsBackReleased && !m_skip_button.ActiveSelf && !DialogRoot.IsBelowMessage)
        {
            ButtonExEscManager.NotifyExecuteESC();
            OnTapped();
        }
        // Asked after the back key, so that a tap which ends the talk can close it in the same
        // frame.
        if (m_adv_player.IsEnd)
            SkipAll();
    }

    public void OnTapped() => m_adv_player.Advance();

    public void SkipAll()
    {
        // The player may still report its end in later frames, and the scene must not be closed
        // again.
        if (m_is_end)
            return;
        m_is_end = true;
        m_adv_player.IsInteractable = false;
        m_scene_object.CloseSelfScene();
        if (m_leads_to_window)
            DialogShade.Rise();
    }
}
