namespace Tavrin.Client.Race;

public enum CommandType
{
    SetActive,
    AddSection,
    RemoveSection,
    RemoveAllSection,
    ChangeSection,
    MoveStartTo,
    SetBGObject,
    SetPropObject,
    RemovePropObject,
    SwitchPropLocation,
    SetPropGroup,
    ReverseCourse,
    SetOffsetPos,
    SetOffsetRot,
    SetOffsetPosAndRot,
}

/// <summary>One step of an edit. Commands belong to the history; they are the only ones that write the course.</summary>
public interface ICommand
{
    CommandType Type { get; }

    /// <summary>Whether this one may melt into the one before it, so that one undo takes both back.</summary>
    bool IsMergeable(ICommand? command) => false;

    /// <summary>Takes over where the newer command leads.</summary>
    void Merge(ICommand command) { }

    /// <summary>After melting: whether it only leads back to where it began, which leaves nothing to undo.</summary>
    bool IsVoid => false;
    void Execute(CourseSettingBuilder builder);
    void Undo(CourseSettingBuilder builder);
}
