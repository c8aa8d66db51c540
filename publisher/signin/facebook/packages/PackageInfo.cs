/*
 * Holds the names and versions of the Facebook sign-in package and its Nexo counterpart as
 * constants, in separate namespaces with matching class names.
 */
namespace Quenza.Authentication.Facebook
{
    public static class PackageInfo
    {
        public const string PackageName = "Quenza.Authentication.Facebook";
        public const string PackageVersion = "2025.1.0";
    }
}

namespace Quenza.Authentication.Facebook.Nexo
{
    public static class PackageInfo
    {
        public const string PackageName = "Quenza.Authentication.Facebook.Nexo";
        public const string PackageVersion = "2025.1.0";
    }
}
