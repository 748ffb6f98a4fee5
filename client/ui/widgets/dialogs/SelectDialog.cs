using System.Collections;
using System.Numerics;

namespace Tavrin.Client.Ui;

/// <summary>The one modal dialog of all menus: a title, a body that callers fill from top to bottom, and its buttons.</summary>
public sealed partial class SelectDialog : Component
{
    public const string TEMPLATE_PATH_NORMAL = "Menu/Common/SelectDialog",
        TEMPLATE_PATH_REWARD = "Menu/Common/SelectDialogReward",
        TEMPLATE_PATH_UGC = "Menu/Ugc/UgcSelectDialog";
    private const float TOP_WITHOUT_TITLE = 48;

    /// <summary>What is only there to be read stands at least so long.</summary>
    public const double SECONDS_TO_READ = 0.9;
    private const double SECONDS_FOR_REST = 0.6;
    private const string ANIMATION_FLAG_CLOSE = "FlagClose",
        ANIMATION_FLAG_REWARD = "FlagReward";
    private static readonly int ANIMATION_HASH_CM_DIALOG_IN = Animator.Hash("CM_Dialog_In"),
        ANIMATION_HASH_CM_DIALOG_OUT = Animator.Hash("CM_Dialog_Out");

    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private GameObject m_obj_text = null!;

    [SceneData]
    private Label m_title_text = null!;

    [SceneData]
    private RectTransform m_parent_obj_base = null!;

    [SceneData]
    private GameObject? m_obj_list_content;

    [SceneData]
    private RectTransform m_parent_obj_button = null!;

    [SceneData]
    private ScrollView m_scroll_rect = null!;

    /// <summary>Its room above is for the tape of the title.</summary>
    [SceneData]
    private LayoutGroup m_frame = null!;

    /// <summary>Rays behind the frame.</summary>
    [SceneData]
    private GameObject m_light = null!;
    private Arg m_arg = new();
    private ButtonLayout? m_button;
    private TouchCover? m_closing_cover;
    private bool m_leads_on,
        m_is_answered,
        m_is_for_reading,
        m_is_still_read;
    private double m_filled_at;

    public ButtonLayout? ButtonLayout => m_button.OrNull();
    public GameObject? ObjListContent => m_obj_list_content;
    public bool IsFrameDisplay { get; private set; }
    public bool FlagOpened { get; private set; }
    public EventList OnOpened => m_arg.OnOpened;
    internal EventList OnMainButton => m_arg.OnMainButton;

    /// <summary>What it says, as long as that is only there to be read.</summary>
    internal string? Notice { get; set; }
    public string? Title => m_arg.Title;

    private bool IsClosing => m_is_answered || m_animator.GetBool(ANIMATION_FLAG_CLOSE);

    public static SelectDialog? Instantiate(Arg arg)
    {
        if (arg.DialogType == DialogType.Reward)
            SoundUtility.PlayMenuSE(OutGame_SE.Home_Getting_Reward);
        SelectDialog? made = Widget.Make<SelectDialog>(
            arg.DialogType switch
            {
                DialogType.Ugc => TEMPLATE_PATH_UGC,
                DialogType.Reward => TEMPLATE_PATH_REWARD,
                _ => TEMPLATE_PATH_NORMAL,
            }
        );
        made?.SetArg(arg);
        return made;
    }

    /// <summary>At once, without a motion.</summary>
    public static void Destroy(SelectDialog? dialog) => EngineObject.Destroy(dialog.OrNull()?.GameObject);

    private void SetArg(Arg arg)
    {
        m_arg = arg;
        App.Current.Interface.Select(null); // Return answers it, not the field behind it
        bool has_title = arg.Title != "";
        m_obj_text.SetActive(has_title && arg.Title is not null);
        if (has_title)
        {
            m_title_text.Text = arg.Title ?? "";
            m_title_text.Transform.Parent?.GetComponent<TextName>()?.UpdateView();
        }
        PlaceBelowParent(arg);
        Open();
        if (string.IsNullOrEmpty(arg.Title))
            m_frame.Padding = m_frame.Padding with { X = TOP_WITHOUT_TITLE };
        MakeButtons(arg);
        StartRoutine(KeepAtTop());
        IsFrameDisplay = true;
    }

    private void PlaceBelowParent(Arg arg)
    {
        if (arg.Parent != null)
            Transform.SetParent(arg.Parent, keepWorldPlacement: true);
        else if (SceneStock.GetSceneObject(SceneID.Resident) is not null && DialogRoot.GetInstance is { } root)
        {
            Transform.SetParent(root.Transform);
            Transform.Position = Vector3.Zero;
            Transform.LocalScale = Vector3.One;
        }
        if (RectTransform is { } node)
        {
            node.OffsetMin = Vector2.Zero;
            node.OffsetMax = Vector2.Zero;
        }
    }

    private void Open()
    {
        m_animator.Play(ANIMATION_HASH_CM_DIALOG_IN, 0);
        DialogRoot.ComeIn(m_animator);
        Waits.WaitAnimation(m_animator, ANIMATION_HASH_CM_DIALOG_IN, 0, () =>
        {
            if (this == null || IsClosing)
                return;
            FlagOpened = true;
            m_arg.OnOpened.Invoke();
            if (m_arg.DialogType == DialogType.Reward && m_animator.IsAlive())
                m_animator.SetBool(ANIMATION_FLAG_REWARD, true);
        });
    }

    /// <summary>Return says yes, too: only for questions whose yes spends and loses nothing.</summary>
    public void TakeReturn() => KeyTouch.Set(ButtonLayout?.GetMainButtonObject(), is_touched: true);

    /// <summary>For a notice with a way on beside its OK: Escape only closes it.</summary>
    public void CloseOnEscape() => ButtonLayout?.CloseOnEscape();

    /// <summary>Who only looks at colours shall not throw something away with a yellow key.</summary>
    public void WarnOfLoss() => ButtonLayout?.WarnOfLoss();

    /// <summary>Once it stands, a touch beside the main key is one on it: for what is only there to be read.</summary>
    public void TakeAnyTouch()
    {
        m_is_for_reading = true;
        OnOpened.AddListener(() => TouchAnywhere.Add(GameObject, OnClickedButtonMain));
    }

    /// <summary>For what the player has won.</summary>
    public void ShowLight(bool shines = true) => m_light.SetActive(shines);

    private void MakeButtons(Arg arg)
    {
        var buttons = new ButtonLayout.Arg(
            ButtonLayout.ButtonLayoutType.Footer,
            arg.ButtonText,
            arg.SubButtonText,
            arg.CheckButtonText,
            m_parent_obj_button,
            1,
            1,
            1,
            buff_list: null,
            arg.BalloonText ?? ""
        );
        buttons.OnExecuteMain.AddListener(OnClickedButtonMain);
        buttons.OnExecuteSub.AddListener(OnClickedButtonSub);
        buttons.OnExecuteCheck.AddListener(OnClickedButtonCheck);
        m_button = ButtonLayout.Instantiate(buttons);
    }

    private IEnumerator KeepAtTop()
    {
        while (!FlagOpened)
        {
            m_scroll_rect.NormalizedPosition = m_scroll_rect.NormalizedPosition with { Y = 1 };
            yield return null;
        }
    }

    /// <summary>Its main key takes the window below it away, too: both are seen until what follows is ready, and none lights up
    /// between.</summary>
    public void LeadOn() => m_leads_on = true;

    /// <summary>The same for something else in it than its main key.</summary>
    public void LeadOn(Action answer)
    {
        if (this != null && !IsClosing)
            StartRoutine(Lead(answer));
    }

    public void OnClickedButtonMain()
    {
        if (!IsStillRead())
            AnswerMain();
    }

    /// <summary>Who presses at once still sees what he has won: all of it comes now, and the answer counts a moment later.</summary>
    private bool IsStillRead()
    {
        if (IsClosing || m_is_still_read)
            return m_is_still_read;
        double now = App.Current.Clock.UnscaledTime,
            until = m_is_for_reading ? m_filled_at + SECONDS_TO_READ : now;
        foreach (IComesBitByBit part in GameObject.GetComponentsInChildren<IComesBitByBit>())
            if (part.BringRest())
                until = Math.Max(until, now + SECONDS_FOR_REST);
        m_is_still_read = now < until;
        if (m_is_still_read)
            StartRoutine(AnswerLater());
        return m_is_still_read;

        IEnumerator AnswerLater()
        {
            while (App.Current.Clock.UnscaledTime < until || !FlagOpened)
                yield return null;
            m_is_still_read = false;
            if (!IsClosing)
                AnswerMain();
        }
    }

    private void AnswerMain()
    {
        if (!m_leads_on || !m_arg.FlagButtonAutoClose)
            Answer(m_arg.FlagButtonSe, OutGame_SE.Menu_General_Normal_Decide, m_arg.OnMainButton);
        else if (!IsClosing)
        {
            Sound(m_arg.FlagButtonSe, OutGame_SE.Menu_General_Normal_Decide);
            StartRoutine(Lead(m_arg.OnMainButton.Invoke));
        }
    }

    private IEnumerator Lead(Action answer)
    {
        m_is_answered = true;
        yield return StandingPicture.StandFromNow();
        Guard.Run(answer, "answered dialog");
        EngineObject.Destroy(GameObject);
    }

    public void OnClickedButtonSub() => Answer(m_arg.FlagSubButtonSe, OutGame_SE.Menu_General_Tap_Cancel, m_arg.OnSubButton);

    public void OnClickedButtonCheck() => m_arg.OnCheckButton.Invoke();

    private void Answer(bool sounds, int cue, EventList answer)
    {
        Sound(sounds, cue);
        if (m_arg.FlagButtonAutoClose)
            Close(answer.Invoke);
        else
            answer.Invoke();
    }

    private static void Sound(bool sounds, int cue)
    {
        if (sounds)
            SoundUtility.PlayMenuSE(cue);
        else
            SoundStock.OnTapAnswered();
    }

    /// <summary>A second request while it closes is dropped with its callback.</summary>
    public void Close(Action? on_finished = null)
    {
        if (this == null || IsClosing)
            return;
        if (m_leads_on && !m_arg.FlagButtonAutoClose) // what was won has been seen, page by page
        {
            StartRoutine(Lead(() => on_finished.SafeInvoke()));
            return;
        }
        m_animator.SetBool(ANIMATION_FLAG_REWARD, false); // or the parcel would take the dialog back from closing
        m_animator.SetBool(ANIMATION_FLAG_CLOSE, true);
        m_closing_cover = TouchCover.Instance;
        m_closing_cover?.ActivateCover(TouchCover.LockFactor.DialogClosing);
        Waits.WaitAnimation(m_animator, ANIMATION_HASH_CM_DIALOG_OUT, 0, () =>
        {
            Uncover(); // before the callback: whatever happens there, input comes back
            Finish();
        });

        void Finish()
        {
            Guard.Run(() => on_finished.SafeInvoke(), "closed dialog");
            IsFrameDisplay = false;
            if (this != null)
                EngineObject.Destroy(GameObject);
        }
    }

    /// <summary>Shows it again after another dialog has stood in front.</summary>
    public void StartOpenAnimation(Action? on_finished = null) => Replay(ANIMATION_HASH_CM_DIALOG_IN, on_finished);

    public void StartCloseAnimation(Action? on_finished = null) => Replay(ANIMATION_HASH_CM_DIALOG_OUT, on_finished);

    private void Replay(int state, Action? on_finished)
    {
        if (IsClosing || m_animator.GetState().NameHash == state)
            return;
        Waits.WaitAnimation(m_animator, state, layer_index: 0, on_finished, flag_start: true);
    }

    private void Uncover()
    {
        m_closing_cover.OrNull()?.DeactivateCover(TouchCover.LockFactor.DialogClosing);
        m_closing_cover = null;
    }

    /// <summary>What it was waiting for ends with it: who sees it again can answer again.</summary>
    protected override void OnDisabled() => m_is_still_read = m_is_answered = false;

    protected override void OnDestroyed()
    {
        Uncover(); // an error may take all dialogs away, also one that is closing
        m_arg.OnClosed.Invoke();
    }

    public void SetBuff(List<Buff.BuffInfo>? buff_list) => ButtonLayout?.SetBuff(buff_list);

    public GameObject? GetButtonObject(int button_id) =>
        button_id switch
        {
            Definitions.Button.FUNC_YES => ButtonLayout?.GetMainButtonObject(),
            Definitions.Button.FUNC_NO => ButtonLayout?.GetSubButtonObject(),
            _ => null,
        };
}
