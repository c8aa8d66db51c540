/*
 * Declares PackageInfo classes, each in the namespace of its package, that QdkReleaseInfo looks up
 * by full type name and reads through reflection. Renaming a class, a namespace or PackageVersion
 * therefore compiles but changes which packages and versions are reported.
 */
namespace Quenza.Core
{
    public static class PackageInfo
    {
        public const string PackageName = "Quenza.Core";
        public const string PackageVersion = "2025.1.0";
    }
}

namespace Quenza.Core.NexoUtil
{
    public static class PackageInfo
    {
        public const string PackageName = "Quenza.Core.NexoUtil";
        public const string PackageVersion = "2025.1.0";
    }
}

namespace Quenza.Core.Tasks
{
    public static class PackageInfo
    {
        public const string PackageName = "Quenza.Core.Tasks";
        public const string PackageVersion = "2025.1.0";
    }
}

namespace Quenza.Core.Tasks.Nexo
{
    public static class PackageInfo
    {
        public const string PackageName = "Quenza.Core.Tasks.Nexo";
        public const string PackageVersion = "2025.1.0";
    }
}
