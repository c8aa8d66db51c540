using System.Diagnostics.CodeAnalysis;
using Vrelworks.Framework.Services.Compliance.UI;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>What does the work of the compliance service.</summary>
public interface IComplianceServiceInternal : IComplianceBase
{
    /// <summary>Hands over the services; call it first.</summary>
    void SetServiceProvider(ComplianceServiceInternalProvider provider);

    /// <summary>Makes all parts and begins the run, which goes on over the next frames.</summary>
    void Initialize();

    /// <summary>The texts of the dialogs; none before the initialization.</summary>
    ILocalization? GetLocalization();

    /// <summary>Initializes the adapters and lets each do its work in its turn.</summary>
    void Run();

    /// <summary>Finds the adapter of a policy by its interface.</summary>
    bool TryGetAdapter(Type type, [NotNullWhen(true)] out IComplianceAdapter? adapter);

    IComplianceAdapter? GetAdapter(Type type);

    bool HasAdapter(Type type);
}
