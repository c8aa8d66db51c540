namespace Quenza.Qdk.Services.Pallix;

/// <summary>Provides the variables of an experiment without converting them.</summary>
public class PallixRemoteConfigProvider : PallixRemoteConfigProviderBase<IReadOnlyDictionary<string, string>>
{
    public PallixRemoteConfigProvider(
        PallixServiceBase? pallixService,
        string? experimentName,
        IReadOnlyDictionary<string, string>? attributes,
        PallixEnvironment environment,
        int maxRetries)
        : base(pallixService, experimentName)
    {
        Attributes = attributes;
        Environment = environment;
        MaxRetries = maxRetries;
    }

    protected override IReadOnlyDictionary<string, string> ParseVariables(IReadOnlyDictionary<string, string> variables) => variables;
}
