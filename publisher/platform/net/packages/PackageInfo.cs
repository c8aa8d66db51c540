namespace Quenza.Core.Net
{
    public static class PackageInfo
    {
        public const string PackageName = "Quenza.Core.Net";
        public const string PackageVersion = "2025.1.0";
    }
}

namespace Quenza.Core.Net.Nexo
{
    public static class PackageInfo
    {
        public const string PackageName = "Quenza.Core.Net.Nexo";
        public const string PackageVersion = "2025.1.0";
    }
}
