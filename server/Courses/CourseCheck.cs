namespace Tavrin.Server.CourseEditing;

/// <summary>Whether a course that the editor sent may be kept. Where pieces touch each other is the editor's to judge: it has the
/// shapes.</summary>
internal sealed class CourseCheck(Request request, Course course)
{
    private const int LongestName = 20,
        LongestComment = 200;
    private const int MostAccessories = 200,
        MostCameras = 50;

    public void CheckForm()
    {
        request.Require(!Texts.IsBlank(course.name), ErrorCode.GAME_COURSE_NAME_IS_EMPTY);
        CheckSize();
        request.Require(
            Texts.IsAllowed(course.name) && Texts.IsAllowed(course.comment, severalLines: true),
            ErrorCode.GAME_COURSE_NAME_CONTAINS_NGWORD
        );
    }

    /// <summary>Nothing in it is longer than the editor makes it.</summary>
    public void CheckSize()
    {
        request.Require(
            course.name.Length <= LongestName && course.comment.Length <= LongestComment,
            ErrorCode.USER_COURSE_NAME_MAX_LENGTH
        );
        request.Require(
            course.recordUserName.Length <= LongestName
                && course.profileId.Length <= LongestName
                && course.attributeList.Count <= MostAccessories
                && course.sectionList.Count <= Track.MaxPieces
                && course.accessoryList.Count <= MostAccessories
                && course.cameraList.Count <= MostCameras
                && course.cameraList.TrueForAll(camera => camera.xyz.Count <= 7 && camera.influence.Count <= 2 * Track.MaxPieces)
                && course.xyz.Count <= 4,
            ErrorCode.VALIDATION_ERROR
        );
    }

    /// <summary>A finished course goes round and can be driven.</summary>
    public void CheckTrack() =>
        request.Require(
            Track.TryLay(RaceCatalogue.Default, course, out _) is { IsClosed: true },
            ErrorCode.GAME_COURSE_TEMPORARY_COURSE_CAN_NOT_BE_ALLOWED
        );

    /// <summary>What the course needs beyond what the player has.</summary>
    public List<SimpleItem> Missing(IEnumerable<int> items) =>
        [
            .. items
                .Where(item => item is not (0 or CoursePresets.StartSection))
                .GroupBy(item => item)
                .Select(item => new SimpleItem
                {
                    itemId = item.Key,
                    rarity = 1,
                    quantity = item.Count() - (int)request.Ledger.Held(item.Key),
                })
                .Where(item => item.quantity > 0),
        ];
}
