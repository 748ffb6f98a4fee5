using System.Numerics;

namespace Tavrin.Client.Menu;

public sealed partial class MenuTutorialManager
{
    public static void DestoryArrow()
    {
        EngineObject.Destroy(GetInstance().ArrowObj.OrNull());
        GetInstance().ArrowObj = null;
    }

    public static void DestoryTouchCover()
    {
        EngineObject.Destroy(GetInstance().TouchCoverObj.OrNull());
        GetInstance().TouchCoverObj = null;
    }

    /// <summary>Points at a button. Either only that button can be tapped, or a tap anywhere goes on, or the arrow just stands
    /// there.</summary>
    public static void InstantiateViewArrowObject(
        GameObject? button_obj,
        int arrow_position,
        int arrow_type,
        Action? on_clicked_action_hint = null,
        bool flag_truncate_children = false,
        List<GameObject>? sibling_list = null,
        bool flag_reference_type = false
    )
    {
        if (!button_obj.IsAlive())
            return;
        DestoryArrow();
        DestoryTouchCover();
        MenuTutorialManager own = GetInstance();
        var arrow = MenuTutorialArrow.Instantiate(
            new MenuTutorialArrow.Arg(
                arrow_position == Definitions.Tutorial.ARROW_POSITION_DOWN
                    ? MenuTutorialArrow.TutorialArrowType.Down
                    : MenuTutorialArrow.TutorialArrowType.Up,
                DialogRoot.GetInstance.OrNull()?.RectTransform ?? button_obj.RectTransform
            )
        );
        // above dialogs
        if (arrow is not null && DialogRoot.GetInstance is { } root)
            arrow.Follow(button_obj!.RectTransform!, arrow_position == Definitions.Tutorial.ARROW_POSITION_DOWN, root.Transform);
        own.ArrowObj = arrow?.GameObject;
        PartialTouchCover? cover = arrow_type switch
        {
            Definitions.Tutorial.ARROW_TYPE_ACTION_HINT => PartialTouchCover.Instantiate(
                new PartialTouchCover.ArgsForFullScreen { OnClick = on_clicked_action_hint, IsAutoDestroy = true }
            ),
            Definitions.Tutorial.ARROW_TYPE_FORCE_INDUCTION when button_obj.GetComponent<Button>() is { } button =>
                PartialTouchCover.Instantiate(
                    new PartialTouchCover.ArgsForButton
                    {
                        ClickablesList = [button],
                        SiblingList = sibling_list,
                        CursorObject = arrow?.RectTransform,
                        IsAutoDestroy = true,
                        IsTruncateChildren = flag_truncate_children,
                        IsDelayResister = true,
                        IsWatchEndAnimation = true,
                        IsReferenceType = flag_reference_type,
                    }
                ),
            _ => null,
        };
        own.TouchCoverObj = cover.OrNull()?.GameObject;
    }
}

/// <summary>The arrow beside a button.</summary>
public sealed class MenuTutorialArrow : Component, INotDialog
{
    public enum TutorialArrowType
    {
        Up,
        Down,
        Num,
    }

    public const string PREFAB_PATH_UP = "Menu/Tutorial/Tutorial_ArrowUp",
        PREFAB_PATH_DOWN = "Menu/Tutorial/Tutorial_ArrowDown";

    public sealed record Arg(TutorialArrowType TutorialArrowType, RectTransform? Parent);

    private const float GAP = 75,
        ASIDE = 0.35f;

    /// <summary>A key that has room for the arrow beside its words, in widths of the arrow.</summary>
    private const float WIDE = 6;

    /// <param name="IsTurned">On the other side than the lesson says.</param>
    /// <param name="Aside">From the middle of the button, as a share of its width.</param>
    /// <param name="IsOnKey">On the button itself, where it points at the words.</param>
    /// <param name="Beside">1 = to the right of the button, -1 = to the left.</param>
    private readonly record struct Place(bool IsTurned = false, float Aside = 0, bool IsOnKey = false, int Beside = 0);

    /// <summary>In the order in which they are tried.</summary>
    private static readonly Place[] s_places =
    [
        new(),
        new(IsTurned: true),
        new(Aside: ASIDE, IsOnKey: true),
        new(IsOnKey: true),
        new(Aside: ASIDE),
        new(IsTurned: true, ASIDE),
        new(Aside: -ASIDE),
        new(IsTurned: true, -ASIDE),
        new(Beside: 1),
        new(Beside: -1),
    ];

    /// <summary>How far it moves up and down, as a share of its height.</summary>
    private const float SWING = 0.13f;

    /// <summary>Beside a button it stands above the middle, as a share of the button's height: plates have their number at the bottom.</summary>
    private const float RAISED = 0.08f;

    /// <summary>The way back stands right above the tab that leads home: between them there is only a seam.</summary>
    private const float GAP_OF_HOME = 4,
        SIZE_OF_HOME = 0.6f;

    /// <summary>Frames after which the side is chosen: when the screen is laid out, and when it has come to rest.</summary>
    private const int FIRST_LOOK = 3,
        LAST_LOOK = 30;

    [SceneData]
    private RectTransform m_image_sign = null!;

    private RectTransform? m_target;
    private Place m_place;
    private float m_gap = GAP;
    private int m_frames;
    private bool m_is_above,
        m_was_in_front,
        m_was_open,
        m_was_without_key;

    /// <summary>Stays beside the button, also while the screen is still being laid out or scrolls. Return and a touch on the arrow press
    /// what it points at.</summary>
    public void Follow(RectTransform target, bool is_above, Transform layer)
    {
        m_target = target;
        m_is_above = is_above;
        Transform.SetParent(layer);
        if (GameObject.FindFirstChild("arrow") is { } disc)
            disc.AddComponent<TouchPointer>().Target = target;
        if (Footer.GetFacade()?.GetButtonObject(Protocol.Definitions.Button.FOOTER_HOME) == target.GameObject)
        {
            m_gap = GAP_OF_HOME;
            Transform.LocalScale = Vector3.One * SIZE_OF_HOME;
        }
        if (target.GetComponent<KeyTouch>() is { Enabled: true })
            return;
        KeyTouch.Set(target.GameObject, is_touched: true);
        m_was_without_key = true;
    }

    protected override void OnDestroyed()
    {
        if (m_was_without_key)
            KeyTouch.Set(m_target.OrNull()?.GameObject, is_touched: false);
    }

    protected override void OnLateUpdate()
    {
        if (m_target is null)
            return;
        if (m_target.OrNull() is { } target)
        {
            if (m_frames < LAST_LOOK && ++m_frames is FIRST_LOOK or LAST_LOOK)
                ChooseSide(target);
            Stand(target, m_place);
            GameObject.FindFirstChild("arrow")?.SetActive(target.GameObject.ActiveInHierarchy && !IsBehind(target) && !HasClosed(target));
        }
        else
            Destroy(GameObject); // the button has gone with its screen
    }

    private void Stand(RectTransform target, Place place) =>
        Transform.Position = target.TransformPoint(
            new(
                place.Beside == 0
                    ? target.Rect.Center.X + place.Aside * target.Rect.Width
                    : target.Rect.Center.X + place.Beside * (target.Rect.Width / 2 + m_gap),
                place.IsOnKey ? target.Rect.Center.Y
                    : place.Beside != 0 ? target.Rect.Center.Y + RAISED * target.Rect.Height
                    : m_is_above != place.IsTurned ? target.Rect.YMax + m_gap
                    : target.Rect.Y - m_gap,
                0
            )
        );

    /// <summary>Where it would cover words, or the next key of a list, it points from another place.</summary>
    private void ChooseSide(RectTransform target)
    {
        m_place = m_gap == GAP ? s_places.FirstOrDefault(place => IsFree(target, place)) : default;
        m_image_sign.LocalRotation = Quaternion.CreateFromAxisAngle(Vector3.UnitZ, m_place.IsTurned ? MathF.PI : 0);
        // As a whole, so that it also moves towards the words.
        float to_the_left = m_is_above ? -MathF.PI / 2 : MathF.PI / 2;
        Transform.LocalRotation = Quaternion.CreateFromAxisAngle(
            Vector3.UnitZ,
            m_place.IsOnKey ? to_the_left : m_place.Beside * to_the_left
        );
    }

    private bool IsFree(RectTransform target, Place place)
    {
        bool is_wide = target.Rect.Width >= WIDE * RectTransform!.Rect.Width;
        if (place.IsOnKey && !is_wide)
            return false;
        Stand(target, place);
        InterfaceService places = App.Current.Interface;
        Rect own = places.ScreenPlace(RectTransform!),
            way = place.Beside == 0
                ? own with
                {
                    Y = own.Y - SWING * own.Height,
                    Height = own.Height * (1 + 2 * SWING),
                }
                : own with
                {
                    X = own.X - SWING * own.Width,
                    Width = own.Width * (1 + 2 * SWING),
                };
        return own.Y >= 0
            && (place.Beside == 0 || own.X >= 0 && own.XMax <= App.Current.Window.Width)
            && own.YMax <= App.Current.Window.Height
            && !(is_wide && place.Aside == 0 && target.Parent!.Children.Any(IsCoveredKey))
            && !App
                .Current.Scenes.Loaded.SelectMany(static scene => scene.RootObjects)
                .Where(static root => root.ActiveInHierarchy)
                .SelectMany(static root => root.GetComponentsInChildren<Label>())
                .Any(label =>
                    label is { IsActiveAndEnabled: true, Alpha: > 0.05f, ShownText.Length: > 0 }
                    && (place.IsOnKey || !label.Transform.IsChildOf(target))
                    && WordsOf(label).Overlaps(way)
                );

        bool IsCoveredKey(Transform next) =>
            next != target
            && next is RectTransform { GameObject.ActiveInHierarchy: true } key
            && key.GameObject.GetComponent<IPointerClick>() is not null
            && places.ScreenPlace(key).Overlaps(own);

        Rect WordsOf(Label label)
        {
            Rect box = places.ScreenPlace(label.RectTransform!);
            float free = box.Width * Math.Max(0, 1 - label.PreferredSize.X / Math.Max(1, label.RectTransform!.Rect.Width));
            float left = label.Align switch
            {
                TextAlign.Left => 0,
                TextAlign.Right => free,
                _ => free / 2,
            };
            return box with { X = box.X + left, Width = box.Width - free };
        }
    }

    /// <summary>Another screen, or the menu of a tab, has opened over the button's own. Bars that stand beside all screens are never in
    /// front themselves, but a panel may lie over them.</summary>
    private bool IsBehind(RectTransform target)
    {
        if (SceneStock.GetActiveSceneObject() is not { } front)
            return false;
        var own = SceneObject.Of(target.GameObject);
        bool is_in_front = own == front && Footer.GetFacade() is not { IsSubMenuOpening: true };
        m_was_in_front |= is_in_front;
        return !is_in_front && (m_was_in_front || own?.SceneID == SceneID.Footer && front.CanvasSortingOrder > own.CanvasSortingOrder);
    }

    /// <summary>The player has made a choice with which the key can't be pressed.</summary>
    private bool HasClosed(RectTransform target)
    {
        bool is_open = target.GetComponent<ButtonEx>() is not { IsInteractable: false };
        m_was_open |= is_open;
        return !is_open && m_was_open;
    }

    public static MenuTutorialArrow? Instantiate(Arg arg) =>
        Widget.Make<MenuTutorialArrow>(arg.TutorialArrowType == TutorialArrowType.Down ? PREFAB_PATH_DOWN : PREFAB_PATH_UP, arg.Parent);
}
