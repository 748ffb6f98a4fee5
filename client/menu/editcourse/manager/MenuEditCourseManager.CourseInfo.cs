/*
 * Wraps one course record, as a slot or as the course in the editor, and tells its kind and
 * whether the place is free. The constructor and Set put in a deep copy, so the manager can fill
 * the test, shared and edited courses from one source without tying them together. Reset turns the
 * held record into a free place. UseEditorPlace has to follow Set for the edited course, as
 * SetupCourseEditInfo does.
 */
using Tavrin.Client.Race;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

public sealed partial class MenuEditCourseManager
{
    /// <summary>One place for a course. It owns its record; what comes from outside is copied.</summary>
    public sealed class CourseInfo
    {
        public enum CourseType
        {
            MyCourse,
            TestCourse,
            ShareCourse,
        }

        /// <summary>
        /// Both ends count. The manager's 20001 falls inside, while the lesson's test number 10001
        /// lies outside and is told by its flag.
        /// </summary>
        private const int FIRST_SHARE_ID = 20000,
            LAST_SHARE_ID = 29999;

        public CourseRecord Course { get; private set; } = new();

        /// <summary>Without sections only the number of the place counts.</summary>
        public CourseInfo(CourseRecord? course)
        {
            if (course is { sectionList.Count: > 0 })
                Set(course);
            else
                Reset(course?.courseId ?? 0);
        }

        public int CourseId
        {
            get => Course.courseId;
            set => Course.courseId = value;
        }
        public string Name
        {
            get => Course.name;
            set => Course.name = value;
        }
        public string Comment
        {
            get => Course.comment;
            set => Course.comment = value;
        }
        public int Scenery
        {
            get => Course.scenery;
            set => Course.scenery = value;
        }
        /// <summary>
        /// The record's own list, not a copy: changes to it change the course.
        /// </summary>
        public List<CourseSection> SectionList
        {
            get => Course.sectionList;
            set => Course.sectionList = value;
        }
        public int EditedAt
        {
            get => Course.editedAt;
            set => Course.editedAt = value;
        }
        public uint RecordTime
        {
            get => Course.recordTime;
            set => Course.recordTime = value;
        }
        public string RecordUserName
        {
            get => Course.recordUserName;
            set => Course.recordUserName = value;
        }
        public int BgmId
        {
            get => Course.bgmId;
            set => Course.bgmId = value;
        }
        public bool IsEmptySlot => Course.editedAt < 1;
        public CourseType Type => GetCourseType(Course);

        /// <summary>
        /// The flag is asked before the number, so a test course numbered 20005 is still a
        /// TestCourse. Null ends as MyCourse.
        /// </summary>
        public static CourseType GetCourseType(CourseRecord? course) =>
            course switch
            {
                { isTestCourse: true } => CourseType.TestCourse,
                { courseId: >= FIRST_SHARE_ID and <= LAST_SHARE_ID } => CourseType.ShareCourse,
                _ => CourseType.MyCourse,
            };

        public CourseType GetCourseType() => Type;

        public bool IsEnable() => Course is { courseId: >= 0, name.Length: > 0, sectionList.Count: > 0 };

        public void Set(CourseRecord? course)
        {
            // Null leaves the former course standing. Otherwise the record object is replaced, and
            // a reference taken from Course earlier still points to the old one.
            if (course.DeepClone() is { } copy)
                Course = copy;
        }

        public CourseInfo Reset(int course_id)
        {
            // Works on the held record itself, unlike Set, so holders of Course see the change.
            // isTestCourse is left alone, which keeps a test slot a test slot. With editedAt at 0,
            // IsEmptySlot becomes true.
            Course.courseId = course_id;
            Course.name = TextTable.GetText("TEXT_ID_UI_NEW_COURSE");
            Course.comment = "";
            Course.scenery = Definitions.Item.DEFAULT_COURSE_SCENERY_ITEM_ID;
            Course.status = 0;
            Course.type = 0;
            Course.editedAt = 0;
            Course.bgmId = 0;
            Course.recordTime = 0;
            Course.recordUserName = "";
            Course.attributeList = [];
            Course.sectionList.Clear();
            Course.accessoryList.Clear();
            Course.cameraList.Clear();
            Course.xyz = [0, 0, 0];
            return this;
        }

        /// <summary>The editor counts places in centimetres, without a mark. Ready courses come in the finer form.</summary>
        public void UseEditorPlace()
        {
            List<int> xyz = Course.xyz;
            if (
                xyz.Count <= (int)CourseBuilder.Offset.Version
                || xyz[(int)CourseBuilder.Offset.Version] < (int)CourseBuilder.Version.AdjustPosition
            )
                return;
            // Whole-number division drops the rest: 12345 becomes 123, and -12345 becomes -123.
            // Cutting the list from the version mark on makes a second call return early, so the
            // place is not divided twice.
            xyz[(int)CourseBuilder.Offset.PositionX] /= 100;
            xyz[(int)CourseBuilder.Offset.PositionZ] /= 100;
            xyz.RemoveRange((int)CourseBuilder.Offset.Version, xyz.Count - (int)CourseBuilder.Offset.Version);
        }
    }
}
