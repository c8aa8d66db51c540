using System.Diagnostics.CodeAnalysis;
using Vrelworks.Framework.Services.Compliance.UI;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>The object to which <see cref="IComplianceService"/> forwards its calls.</summary>
public interface IComplianceServiceInternal : IComplianceBase
{
    /// <summary>Sets the services that the implementation uses. Must be called first.</summary>
    void SetServiceProvider(ComplianceServiceInternalProvider provider);

    /// <summary>Creates all components and starts the adapters, which continue to run over the next frames.</summary>
    void Initialize();

    /// <summary>Returns the dialog texts, or null before the initialization.</summary>
    ILocalization? GetLocalization();

    /// <summary>Initializes the adapters and runs them in order.</summary>
    void Run();

    /// <summary>
    /// Finds the adapter that implements an interface such as <see cref="IGDPRAdapter"/>. Returns false if there is none.
    /// </summary>
    bool TryGetAdapter(Type type, [NotNullWhen(true)] out IComplianceAdapter? adapter);

    IComplianceAdapter? GetAdapter(Type type);

    bool HasAdapter(Type type);
}
