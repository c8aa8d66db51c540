/*
 * Gives three namespaces a constant package name and version each. Constants are compiled into the
 * assemblies that use them, so those must be rebuilt after a version change.
 */
namespace Quenza.Core.Util
{
    public static class PackageInfo
    {
        public const string PackageName = "Quenza.Core.Util";
        public const string PackageVersion = "2025.1.0";
    }
}

namespace Quenza.Core.ErrorHandling
{
    public static class PackageInfo
    {
        public const string PackageName = "Quenza.Core.ErrorHandling";
        public const string PackageVersion = "2025.1.0";
    }
}

namespace Quenza.Core.JsonUtil
{
    public static class PackageInfo
    {
        public const string PackageName = "Quenza.Core.JsonUtil";
        public const string PackageVersion = "2025.1.0";
    }
}
