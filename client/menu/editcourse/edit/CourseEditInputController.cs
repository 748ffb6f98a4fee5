using Tavrin.Client.Race;

namespace Tavrin.Client.Menu;

/// <summary>Fingers on the editor's board, measured on a screen of 720 × 1280 so that every device feels the same.</summary>
public sealed class CourseEditInputController : Component
{
    private const float m_move_threshold = 1,
        m_zoom_threshold = 5,
        m_default_width = 720,
        m_default_height = 1280;

    private Action m_update_input = static () => { };
    private InputController? m_input_controller;
    private GameObject? m_board;
    private bool m_is_on_panel;

    /// <param name="board">What the fingers may begin on; panels over it keep theirs.</param>
    public void Initialize(GameObject board)
    {
        m_board = board;
        m_update_input = update_InputWait;
        m_input_controller = new InputController();
        m_input_controller.Begin();
    }

    protected override void OnDestroyed()
    {
        m_input_controller?.Dispose();
        m_input_controller = null;
    }

    public void UpdateController()
    {
        if (CommonInput.IsPush(0))
            m_is_on_panel = UIRaycastWrapper.GetCurrentTouchRaycast(false).FirstOrDefault() is { } top && top.GameObject != m_board;
        m_update_input();
    }

    private void update_InputWait()
    {
        if (m_is_on_panel || m_input_controller?.CheckIsInput() != true)
            return;
        m_input_controller.Ready();
        m_update_input = update_InputCheck;
    }

    private void update_InputCheck()
    {
        if (m_input_controller?.CheckIsInput() == true)
            m_input_controller.Update(m_move_threshold, m_zoom_threshold);
        else
            m_update_input = update_InputWait;
    }

    public InputController.InputData GetMoveResult()
    {
        InputController.InputData result = m_input_controller?.Result ?? default;
        if (m_update_input == update_InputWait)
            result.IsInput = false;
        return result;
    }

    public InputController.InputData GetConvertMoveResult() =>
        Convert(GetMoveResult(), App.Current.Window.Width, App.Current.Window.Height);

    /// <summary>One scale for both directions: in a wide window, too, a course goes where it is pushed.</summary>
    internal static InputController.InputData Convert(InputController.InputData result, float width, float height)
    {
        float scale = Math.Max(m_default_width / width, m_default_height / height);
        result.MoveDiff *= scale;
        result.ZoomDiff *= scale;
        return result;
    }
}
