using Vrelworks.Framework.Core.Context;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.User;

namespace Vrelworks.Framework.Services.CrashReporter;

/// <summary>Reports errors to an outside service.</summary>
public interface ICrashReporterService : IService;

public static class CrashReporterServiceConsts
{
    public const string ContextName = "ctx/crashreporterservice";

    public enum AdapterNames
    {
        Bugsnag = 0,
    }
}

public class CrashReporterBugsnagAdapterOptions
{
    public string? ApiKey { get; set; }
}

/// <summary>The settings of the crash reporter: which adapter, and its key.</summary>
public class CrashReporterServiceContextDef : ISubContextDef
{
    private CrashReporterBugsnagAdapterOptions? _options;
    private string? _error;

    public void Init() => Context.GetInstance().TryGet(CrashReporterServiceConsts.ContextName, "AdapterOptions", out _options, out _error);

    public bool Validate(out string? notValidatedReason)
    {
        notValidatedReason = _options == null ? _error : string.IsNullOrEmpty(_options.ApiKey) ? "The API key is missing." : null;
        return notValidatedReason == null;
    }
}

/// <summary>No outside service is reached on this platform; errors stay in the program's own log.</summary>
public class CrashReporterService() : AbstractService(new CrashReporterServiceContextDef()), ICrashReporterService
{
    [ServiceDependency(typeof(IUserService))]
    private readonly IUserService? _userService = null;

    public void Awake() => logger.Debug("Reports for {0}", _userService?.GetUserId());

    public void Start()
    {
    }

    public void Destroy()
    {
    }
}
