/*
 * Declares name and version constants for two packages; the compiler copies them into callers, so
 * dependent assemblies need a rebuild after a change.
 */
namespace Quenza.Core.QLogger
{
    public static class PackageInfo
    {
        public const string PackageName = "Quenza.Core.QLogger";
        public const string PackageVersion = "2025.1.0";
    }
}

namespace Quenza.Core.QLogger.Nexo
{
    public static class PackageInfo
    {
        public const string PackageName = "Quenza.Core.QLogger.Nexo";
        public const string PackageVersion = "2025.1.0";
    }
}
