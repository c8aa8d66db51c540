/*
 * Holds compile-time constants for the Qdk service, which are copied into the calling code, so
 * other assemblies see a changed value only once rebuilt.
 */
namespace Vrelworks.Framework.Services.Qdk;

public static class QdkServiceConsts
{
    public const string SdkVersion = "1.9.0";
    public const string ServiceModuleName = "QdkService";
    public const string ControllerName = "_QdkController";

    public static class Context
    {
        public const string Name = "QdkService";
        public const string KeyQdkConfigureCallback = "QdkServiceQdkConfigureCallback";
    }
}
