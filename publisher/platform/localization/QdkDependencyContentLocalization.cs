/*
 * Registers factories for the localization settings, locale selector, translator settings,
 * translator and formatter. Factories request their inputs by type, so the formatter depends on
 * the translator, which depends on both settings objects. Whether FindResource is set decides
 * which translator is created.
 */
using Quenza.Core.QLogger;
using Quenza.Core.Util;

namespace Quenza.Content.QLocalization;

/// <summary>Registers the translator and its dependencies.</summary>
/// <remarks>
/// The translator has strings only if the program replaces the registered <see cref="TranslatorSettings"/> with settings that can find
/// resources.
/// </remarks>
public class QdkDependencyContentLocalization : Core.Qdk.Dependency<QdkDependencyCoreUtil>
{
    public override void Init(Core.Qdk.Builder qdkBuilder)
    {
        qdkBuilder.SetFactory(static _ => new LocalizationSettings());
        qdkBuilder.SetFactory<LocaleSelectorBase>(static _ => new LocaleSelector());
        // No resource finder is passed here, whereas LocaleSamples passes one as the third
        // argument.
        qdkBuilder.SetFactory(static qdk =>
            new TranslatorSettings.Builder(qdk.Get<LocalizationSettings>(), qdk.Get<LocaleSelectorBase>()).Build());
        qdkBuilder.SetFactory(CreateTranslator);
        qdkBuilder.SetFactory(static qdk => new LocaleFormatter(qdk.Get<TranslatorBase>(), qdk.Get<LocaleSelectorBase>()));
    }

    private static TranslatorBase CreateTranslator(Core.Qdk.Initializer qdk)
    {
        var translatorSettings = qdk.Get<TranslatorSettings>();
        var localizationSettings = qdk.Get<LocalizationSettings>();
        // A null FindResource leads to a warning and a no-op translator instead of an exception,
        // so dependents such as LocaleFormatter can still be constructed.
        if (translatorSettings.FindResource != null)
        {
            return new Translator(localizationSettings, translatorSettings);
        }

        Log<QdkDependencyContentLocalization>.Warn(
            "FindResource function was not provided with TranslatorSettings for TranslatorBase initialization. "
            + "No-op translator is substituted.");
        return new TranslatorNoOp();
    }
}
