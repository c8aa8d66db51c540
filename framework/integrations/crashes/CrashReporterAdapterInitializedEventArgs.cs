namespace Vrelworks.Framework.Services.CrashReporter;

public class CrashReporterAdapterInitializedEventArgs(CrashReporterServiceConsts.AdapterNames name) : EventArgs
{
    public CrashReporterServiceConsts.AdapterNames Name => name;
}
