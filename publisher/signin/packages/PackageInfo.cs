namespace Quenza.Authentication;

public static class PackageInfo
{
    public const string PackageName = "Quenza.Authentication";
    public const string PackageVersion = "2025.1.0";
}
