/*
 * Shows an emblem, with the team's short name on a coloured strip if there is one. Instantiate
 * makes the plate, fits it to one of three sizes and calls UpdateView, which either uses a sprite
 * handed in or loads the picture by name. Change writes new values into the same Arg and draws
 * again. Emblem and strip each have a routine of their own, so a new load replaces only the
 * earlier one for the same image.
 */
using System.Numerics;

namespace Tavrin.Client.Menu;

/// <summary>A team's emblem with its short name on a strip. The last digit of the emblem's name is the strip's colour.</summary>
public sealed class TeamEmblemPlate : Component
{
    public enum EmblemSize
    {
        Normal,
        Big,
        Middle,
        Numm,
    }

    public const string TEMPLATE_PATH = "Menu/Team/TeamEmblemPlate";
    /// <summary>
    /// Makes 100 names, from Emblem101 to Emblem2005. Design 7 in variant 3 is 7 * 100 + 3, so
    /// Emblem703. The last digit stays within 1 to 5, which GetFrameName relies on.
    /// </summary>
    private const int DESIGNS = 20,
        VARIANTS = 5;

    /// <summary>All that a team can choose from.</summary>
    public static List<string> EmblemNameList { get; } =
    [
        .. Enumerable
            .Range(1, DESIGNS)
            .SelectMany(static design => Enumerable.Range(1, VARIANTS).Select(variant => $"Emblem{design * 100 + variant}")),
    ];

    public sealed class Arg(
        string name,
        string team_abbreviation,
        EmblemSize emblem_size,
        RectTransform? parent,
        bool is_select = false,
        Sprite? emblem_sprite = null
    )
    {
        public string Name { get; set; } = name;

        /// <summary>Empty = no strip.</summary>
        public string TeamAbbreviation { get; set; } = team_abbreviation;
        public EmblemSize EmblemSize { get; } = emblem_size;
        public RectTransform? Parent { get; } = parent;
        public bool IsSelect { get; } = is_select;

        /// <summary>A picture that is there already.</summary>
        public Sprite? EmblemSprite { get; set; } = emblem_sprite;
        public EventList OnSelected { get; } = new();
    }

    [SceneData]
    private float m_size_emblem_normal,
        m_size_emblem_big,
        m_size_emblem_middle;

    [SceneData]
    private RectTransform m_obj_plate = null!;

    [SceneData]
    private Image m_image_emblem = null!;

    [SceneData]
    private GameObject m_obj_select_image = null!;

    [SceneData]
    private GameObject m_obj_team_abbreviation = null!;

    [SceneData]
    private Image m_image_abbreviation = null!;

    [SceneData]
    private Label m_text_abbreviation = null!;

    [SceneData]
    private ButtonEx m_select_button = null!;
    private Routine? m_routine_emblem,
        m_routine_strip;

    /// <summary>
    /// Set by Instantiate before the first drawing. Change alters its contents but not the object,
    /// so listeners on OnSelected remain.
    /// </summary>
    public Arg GetArg { get; private set; } = null!;
    public string GetEmblemImageName => GetArg.Name;

    public static TeamEmblemPlate? Instantiate(Arg arg)
    {
        TeamEmblemPlate? made = Widget.Make<TeamEmblemPlate>(TEMPLATE_PATH, arg.Parent);
        if (made is null)
            return null;
        made.GetArg = arg;
        made.Resize(arg.EmblemSize);
        made.m_select_button.GameObject.SetActive(arg.IsSelect);
        made.UpdateView();
        return made;
    }

    private void Resize(EmblemSize size)
    {
        float length = size switch
        {
            EmblemSize.Big => m_size_emblem_big,
            EmblemSize.Middle => m_size_emblem_middle,
            _ => m_size_emblem_normal,
        };
        // The plate is scaled rather than resized, so what is on it shrinks along: a width of 200
        // and a length of 100 give 0.5.
        m_obj_plate.LocalScale = new Vector3(length / m_obj_plate.SizeDelta.X, length / m_obj_plate.SizeDelta.Y, 1);
        // Scaling the plate leaves this object's own rectangle alone, so it is set too, and so is
        // the preferred size for a layout if there is one.
        RectTransform!.SetSize(new Vector2(length));
        if (GetComponent<LayoutElement>() is { } place)
            place.Preferred = new Vector2(length);
    }

    public void Change(string name, string team_abbreviation, Sprite? emblem_sprite = null)
    {
        GetArg.Name = name;
        GetArg.TeamAbbreviation = team_abbreviation;
        // Left out, the sprite becomes null. That clears the one from before, which would
        // otherwise hide the new name's picture.
        GetArg.EmblemSprite = emblem_sprite;
        UpdateView();
    }

    public void UpdateView()
    {
        bool has_strip = !string.IsNullOrEmpty(GetArg.TeamAbbreviation);
        m_obj_team_abbreviation.SetActive(has_strip);
        m_text_abbreviation.Text = GetArg.TeamAbbreviation;
        // The strip's picture depends on the emblem's name, so it is loaded again with each
        // drawing, but only when a strip shows.
        if (has_strip)
            Load(ref m_routine_strip, m_image_abbreviation, GetFrameName(GetArg.Name));
        if (GetArg.EmblemSprite is null)
            Load(ref m_routine_emblem, m_image_emblem, GetArg.Name);
        else
        {
            m_image_emblem.Sprite = GetArg.EmblemSprite;
            m_image_emblem.GameObject.SetActive(true);
        }
    }

    /// <summary>Only the last picture that was asked for is wanted.</summary>
    private static void Load(ref Routine? routine, Image image, string name)
    {
        // An earlier load that ends late would put its picture over the newer one. The image is
        // hidden meanwhile, so that the old emblem doesn't stand under the new name.
        routine?.Stop();
        image.GameObject.SetActive(false);
        routine = MenuUtility.LoadEmblemIconSprite(image, name);
    }

    protected override void OnDestroyed()
    {
        // Loads still under way must not outlive the images they write to.
        m_routine_emblem?.Stop();
        m_routine_strip?.Stop();
    }

    public void SetSelectImageActive(bool flag) => m_obj_select_image.SetActive(flag);

    public void OnClickedButton()
    {
        GetArg.OnSelected.Invoke();
        SoundUtility.PlayMenuSE_NORMALDECIDE();
    }

    /// <summary>
    /// Emblem703 ends in 3 and gives EmblemPlate103. An empty name, or an end outside 1 to 5 as in
    /// Emblem708, falls back to EmblemPlate101.
    /// </summary>
    public static string GetFrameName(string emblem_name) =>
        "EmblemPlate10" + (emblem_name.LastOrDefault() is >= '1' and <= '5' and var number ? number : '1');
}
