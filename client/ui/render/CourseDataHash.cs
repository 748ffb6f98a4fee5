/*
 * Feeds the scenery, sections, coordinates, cameras and accessories of a course one by one into a
 * 128-bit hash; a null course gives the hash with nothing fed in. Adding, dropping or reordering a
 * field can change the number of an unchanged course.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Ui;

/// <summary>A number for everything that shapes a course's picture: the same in every run, so that stored pictures can be named after
/// it.</summary>
public static class CourseDataHash
{
    /// <summary>
    /// Goes in ahead of the course's own data, so that raising it gives courses new numbers, and
    /// pictures named after the old ones are no longer matched.
    /// </summary>
    private const int kVersionCode = 1;

    public static HashCode128 GetHashCode(CourseRecord? target_course)
    {
        var hash = new HashCode128();
        if (target_course is null)
            return hash;
        hash.Combine(kVersionCode);
        hash.Combine(target_course.scenery);
        foreach (CourseSection section in target_course.sectionList)
        {
            hash.Combine(section.direction);
            hash.Combine(section.itemId);
        }
        foreach (int value in target_course.xyz)
            hash.Combine(value);
        foreach (CourseCamera camera in target_course.cameraList)
        {
            foreach (int value in camera.influence)
                hash.Combine(value);
            hash.Combine(camera.type);
            foreach (int value in camera.xyz)
                hash.Combine(value);
        }
        foreach (CourseAccessory accessory in target_course.accessoryList)
        {
            hash.Combine(accessory.index);
            hash.Combine(accessory.itemId);
            hash.Combine(accessory.value);
        }
        return hash;
    }
}
