global using CourseRecord = Tavrin.Protocol.Records.Course;
