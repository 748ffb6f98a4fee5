/*
 * Keeps done and undone commands in one gap buffer and runs them. storeCommand either melts a new
 * command into the last done one or executes and inserts it; Undo and Redo step the cursor over
 * what is stored. During a test transaction storeCommand counts what it inserts, so that rollback
 * undoes exactly that many, while Undo and Redo are refused.
 */
namespace Tavrin.Client.Race;

// Done commands lie in front of the cursor, undone ones behind it. A test transaction can be taken back whole, and then leaves no trace.
public sealed partial class CourseSettingBuilder
{
    private const int COMMAND_HISTORY_SIZE = 10;

    private GapBuffer<ICommand>? m_command_history;
    private int m_log_capacity = COMMAND_HISTORY_SIZE,
        m_transaction_count;
    private bool m_no_merge_command,
        m_begin_transaction;

    public GapBuffer<ICommand>? CommandHistory => m_command_history;
    public bool HasTestTransaction => m_begin_transaction;

    public int LogCapacity
    {
        get => m_log_capacity;
        set
        {
            if (m_log_capacity == value)
                return;
            m_log_capacity = value;
            m_command_history?.RemoveFrontOnCapacity(value);
        }
    }

    private void resetInternalSetting()
    {
        m_no_merge_command = false;
        m_begin_transaction = false;
        m_transaction_count = 0;
        m_command_history?.Clear();
    }

    public void ClearHistory() => resetInternalSetting();

    /// <summary>Takes over the steps that led to this very course in another builder.</summary>
    public void SetHistory(GapBuffer<ICommand> history, int active_index)
    {
        m_command_history = history;
        Activate(active_index);
    }

    public void SetNextCommandToNoMerge() => m_no_merge_command = true;

    private bool storeCommand(ICommand command)
    {
        GapBuffer<ICommand> history = m_command_history!;
        if (!m_no_merge_command && command.IsMergeable(history.Current))
        {
            // The merged command is executed again on a course where it already ran, so Execute
            // has to cope with that.
            history.Current!.Merge(command);
            history.Current.Execute(this);
            // In a test a void command stays: it is already counted, and rollback would otherwise
            // undo one too many.
            if (history.Current.IsVoid && !m_begin_transaction)
                history.Remove();
            return true;
        }
        m_no_merge_command = false;
        if (m_begin_transaction)
            m_transaction_count++;
        command.Execute(this);
        history.InsertFront(command);
        history.ClearBack();
        // Test commands get extra room: with a capacity of 10 and 3 of them, 13 may stand, so a
        // test pushes out nothing that rollback couldn't bring back.
        history.RemoveFrontOnCapacity(m_log_capacity + m_transaction_count);
        return true;
    }

    public bool Undo() => !m_begin_transaction && executeUndo(1);

    public bool Redo() => !m_begin_transaction && executeRedo(1);

    private bool executeUndo(int count)
    {
        if (m_command_history is not { } history || count < 0 || history.FrontList.Count < count)
            return false;
        for (int i = 0; i < count; i++)
        {
            // Undo takes the command at the cursor and then steps back; redo has to step first.
            history.Current!.Undo(this);
            history.MovePrevious();
        }
        return count > 0;
    }

    private bool executeRedo(int count)
    {
        if (m_command_history is not { } history || count < 0 || history.BackList.Count < count)
            return false;
        for (int i = 0; i < count; i++)
        {
            history.MoveNext();
            history.Current!.Execute(this);
        }
        return count > 0;
    }

    /// <summary>
    /// The first test command must not melt into an earlier one, because rollback could not take
    /// them apart.
    /// </summary>
    public void BeginTestTransaction() => (m_no_merge_command, m_begin_transaction, m_transaction_count) = (true, true, 0);

    public void RollbackTestTransaction()
    {
        if (!m_begin_transaction)
            return;
        executeUndo(m_transaction_count);
        m_transaction_count = 0;
        m_begin_transaction = false;
        // The rolled-back commands now lie behind the cursor, where Redo would find them.
        m_command_history?.ClearBack();
    }

    public void CommitTestTransaction()
    {
        if (!m_begin_transaction)
            return;
        m_transaction_count = 0;
        m_begin_transaction = false;
        m_command_history?.RemoveFrontOnCapacity(m_log_capacity);
    }
}
