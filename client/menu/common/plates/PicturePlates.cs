/*
 * Builds three small menu widgets from templates: a racer's name plate with a trophy, a won name
 * plate in two sizes, and a won trophy with its name. In each, Instantiate makes the widget and
 * hands its record to SetArg, which stores the record, places the widget and loads the pictures.
 * ChangeInfo makes a new record around the stored parent and goes through SetArg again, so the
 * first display and later changes share one path.
 */
namespace Tavrin.Client.Menu;

// Plates that show a player's name plate or trophy.

/// <summary>A player's name on the name plate, with the trophy.</summary>
public sealed class MyPlate : Component
{
    public const string TEMPLATE_PATH = "Menu/Common/MyPlate_S";

    public sealed record Arg(int MyPlateId, int TrophyId, string RacerName, RectTransform? Parent);

    [SceneData]
    private Label m_text_racer_name = null!;

    [SceneData]
    private Image m_image_plate = null!;

    [SceneData]
    private Image m_image_trophy = null!;
    private Arg? m_arg;

    public static MyPlate? Instantiate(Arg arg)
    {
        MyPlate? made = Widget.Make<MyPlate>(TEMPLATE_PATH);
        // When the template yields no widget, SetArg is skipped and the caller receives null.
        made?.SetArg(arg);
        return made;
    }

    /// <summary>
    /// The parent comes from the last record, so a change keeps the plate where it was; before the
    /// first SetArg there is none, and null is passed on.
    /// </summary>
    public void ChangeInfo(int my_plate_id, int trophy_id, string racer_name) =>
        SetArg(new Arg(my_plate_id, trophy_id, racer_name, m_arg?.Parent));

    public void SetArg(Arg arg)
    {
        m_arg = arg;
        this.PlaceBelow(arg.Parent);
        m_text_racer_name.Text = arg.RacerName;
        // Both pictures are hidden before loading, so the former sprites don't stand beside the
        // new name. A trophy id of -1 skips the load and leaves the trophy hidden, while 0 is
        // loaded like any other id.
        m_image_trophy.GameObject.SetActive(false);
        m_image_plate.GameObject.SetActive(false);
        if (arg.TrophyId >= 0)
            MenuUtility.LoadTrophySprite(m_image_trophy, arg.TrophyId, IconSpriteType.Small);
        MenuUtility.LoadMyPlateSprite(m_image_plate, arg.MyPlateId, IconSpriteType.Small);
    }
}

/// <summary>A name plate that was won, in both sizes.</summary>
public sealed class RewardMyPlate : Component
{
    public const string TEMPLATE_PATH = "Menu/Common/RewardMyPlate";

    public sealed record Arg(int MyPlateId, RectTransform? Parent);

    [SceneData]
    private Image m_image_s = null!;

    [SceneData]
    private Image m_image_l = null!;
    private Arg? m_arg;

    public static RewardMyPlate? Instantiate(Arg arg)
    {
        RewardMyPlate? made = Widget.Make<RewardMyPlate>(TEMPLATE_PATH);
        made?.SetArg(arg);
        return made;
    }

    public void ChangeInfo(int my_plate_id) => SetArg(new Arg(my_plate_id, m_arg?.Parent));

    public void SetArg(Arg arg)
    {
        m_arg = arg;
        this.PlaceBelow(arg.Parent);
        // One plate id fills both images; only the requested size differs.
        MenuUtility.LoadMyPlateSprite(m_image_s, arg.MyPlateId, IconSpriteType.Small);
        MenuUtility.LoadMyPlateSprite(m_image_l, arg.MyPlateId, IconSpriteType.Large);
    }
}

/// <summary>A trophy that was won.</summary>
public sealed class RewardTrophy : Component
{
    public const string TEMPLATE_PATH = "Menu/Common/RewardTrophy";

    public sealed record Arg(int TrophyId, RectTransform? Parent);

    [SceneData]
    private Image m_image_trophy = null!;

    [SceneData]
    private Image m_image_name = null!;
    private Arg? m_arg;

    public static RewardTrophy? Instantiate(Arg arg)
    {
        RewardTrophy? made = Widget.Make<RewardTrophy>(TEMPLATE_PATH);
        made?.SetArg(arg);
        return made;
    }

    public void ChangeInfo(int trophy_id) => SetArg(new Arg(trophy_id, m_arg?.Parent));

    public void SetArg(Arg arg)
    {
        m_arg = arg;
        this.PlaceBelow(arg.Parent);
        MenuUtility.LoadTrophySprite(m_image_trophy, arg.TrophyId, IconSpriteType.Large);
        MenuUtility.LoadTrophyNameSprite(m_image_name, arg.TrophyId, IconSpriteType.Large);
    }
}
