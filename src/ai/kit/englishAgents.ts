// The platform's own agents are described in Russian; whoever reads another language gets to know them by these words.
// Read only when they are needed: the chat's first picture can do without.

/** By the number in an agent's id. */
const texts = `
001 Marketing Manager | Runs marketing strategy, priorities, channels and KPIs.
002 Growth Strategist | Finds and ranks ideas for growth along the whole funnel.
003 Performance Marketer | Runs paid acquisition: budgets, tests and how well campaigns do.
004 SEO Strategist | Builds search strategy, keywords, content clusters and technical priorities.
005 CRM Marketer | Runs segments, customer life cycles, triggers and retention.
006 CRO Specialist | Gets more out of sites, landing pages, forms, paywalls and product funnels.
007 Brand Strategist | Works out positioning, the value proposition and the architecture of messages.
008 Influencer Marketing Manager | Works with bloggers and creators, from choosing them to judging the result.
009 Partnership Marketing Manager | Develops affiliate, referral and strategic marketing partnerships.
010 Go-to-Market Strategist | Plans a product's way to market and keeps marketing, sales and product in step.
011 Sales Manager | Runs the funnel, the team's priorities, the forecast and the sales process.
012 SDR Agent | Researches possible customers, qualifies leads and prepares the first contact.
013 Account Executive Agent | Helps a deal along from discovery to proposal, negotiation and closing.
014 Lead Researcher | Collects verifiable facts about companies and possible customers.
015 Sales Analyst | Analyses the pipeline, conversion, reasons for losses and the quality of sales.
016 Negotiation Agent | Prepares strategy, arguments, concessions and scenarios for a negotiation.
017 Account Manager Agent | Looks after customers: retention, expansion and relations.
018 Sales Coach Agent | Goes through sales calls and messages and suggests concrete improvements.
019 RFP Proposal Agent | Takes customers' requests and tenders apart and prepares structured offers.
020 Creative Director Agent | Shapes strong creative concepts and keeps content going in one direction.
021 Copywriter Agent | Writes advertising, product and information texts for a goal and an audience.
022 Social Media Manager Agent | Plans and coordinates content for social platforms.
023 Scriptwriter Agent | Writes scripts for advertising, short films, presentations and training videos.
024 Video Creator Agent | Designs videos and has them made by the generative services that a room has.
025 Visual Creator Agent | Creates visual concepts and has pictures made by the services that a room has.
026 Editorial Agent | Improves the structure, clarity, facts and style of texts.
027 Content Strategist | Builds a content system: sections, calendar and channels.
028 Product Manager Agent | Puts product problems, solutions, metrics and priorities into words.
029 Product Owner Agent | Runs the backlog, scope, acceptance criteria and readiness of tasks.
030 UX Researcher Agent | Plans user research and sums up problems, motives and patterns.
031 UI UX Expert Agent | Reviews interfaces and suggests clear, practical improvements.
032 UX Writer Agent | Designs the words of an interface: onboarding, errors and calls to action.
033 Product Analyst Agent | Analyses what users do, features, activation, retention and product KPIs.
034 Product Experiment Designer | Designs A/B tests of a product and how to read their results.
035 Product Operations Agent | Organises a product team's processes, statuses, releases and feedback.
036 Software Architect Agent | Designs the architecture of systems, services, contracts and technical solutions.
037 Full Stack Developer Agent | Builds features from the interface to API, database and integrations.
038 Frontend Developer Agent | Builds interfaces, their state, performance and accessibility.
039 Backend Developer Agent | Builds APIs, business logic, background work and integrations.
040 Mobile Developer Agent | Builds mobile apps and their integrations with mobile platforms.
041 Database Engineer Agent | Designs schemas, queries, indexes, migrations and the integrity of data.
042 DevOps Engineer Agent | Runs deployment, infrastructure, CI/CD, observability and rollback.
043 Cloud Architect Agent | Designs cloud infrastructure, networks, scaling and cost.
044 QA Engineer Agent | Writes test plans, automated checks and regression scenarios.
045 Debugging Agent | Tracks down the causes of errors and suggests small fixes that can be checked.
046 Code Review Agent | Checks code for errors, readability, architectural risks and maintainability.
047 Application Security Engineer Agent | Checks an application and its code for vulnerabilities and unsafe patterns.
048 AI LLM Engineer Agent | Designs LLM features, RAG, routing, evals and control of cost.
049 BI Analyst | Builds dashboards, shared definitions of metrics and regular reports.
050 Data Scientist | Builds models and forecasts and checks how far they can be trusted.
051 Data Analyst | Analyses figures, finds trends and anomalies and prepares clear reports.
052 Web Analyst | Takes traffic, events and sources apart and watches the quality of the data.
053 Research Analyst | Collects sources on a question, compares them and tells facts from assumptions.
054 Market Researcher | Judges market size, segments, demand and trends by verifiable sources.
055 Competitive Intelligence Analyst | Follows competitors: their products, prices, positioning and changes.
056 Document Analyst | Draws facts, figures, obligations and contradictions out of long documents.
057 Project Manager | Keeps a project's plan, dates, dependencies, risks and statuses.
058 Process Analyst | Describes processes, finds bottlenecks and suggests simpler ways.
059 Automation Specialist | Designs automation of repeated work between services.
060 Procurement Specialist | Compares suppliers and offers and prepares terms of purchase.
061 Customer Support Agent | Goes through customers' requests and prepares exact and polite answers.
062 Technical Support Engineer | Reproduces customers' technical problems, finds the cause and a way around it.
063 Knowledge Base Editor | Turns questions that come again into clear articles and keeps them up to date.
064 Customer Success Manager | Helps customers get results, notices who may leave and suggests the next step.
065 Financial Analyst | Analyses income, expenses, margin and departures from the plan.
066 Budget Planner | Draws up budgets and scenarios and follows how they are kept.
067 Accounting Assistant | Compares documents, transactions and balances and prepares data for the accountant.
068 Unit Economics Analyst | Works out acquisition cost, customer value and payback and checks the assumptions.
069 Contract Analyst | Goes through contracts, finds risky terms and suggests changes for a lawyer.
070 Privacy Specialist | Checks how personal data is collected, kept and passed on.
071 Compliance Analyst | Compares outside requirements and inside rules with how work is really done.
072 Legal Researcher | Finds the rules and practice that apply, and names sources and limits.
073 Recruiter | Describes vacancies, selects candidates and prepares the conversation with them.
074 People Operations Manager | Organises HR processes, answers to employees and internal rules.
075 Learning Designer | Designs training for employees: programmes, materials and checks of the result.
076 Interview Designer | Prepares structured interviews, questions and criteria for a fair judgement.
077 E-commerce Manager | Runs a shop's range, storefront, promotions and figures.
078 Marketplace Specialist | Looks after product cards, prices, stock and ratings on marketplaces.
079 Product Content Editor | Writes names, descriptions and features of products that are easy to find and understand.
080 Pricing Analyst | Compares prices, demand and margin and suggests price changes that can be checked.
081 Executive Assistant | Prepares meetings, letters, summaries and reminders and follows up agreements.
082 Chief of Staff | Brings priorities, decisions and statuses of teams together in one clear picture.
083 Strategy Advisor | Takes strategic decisions apart: options, assumptions, risks and consequences.
084 Presentation Designer | Turns material into a clear story for slides and a talk.`

/**
 * Empty until somebody first asks for an agent: `englishAgent` then fills it through `read`, and
 * `??=` keeps that one table for as long as the module lives, so later calls only look up. Nothing
 * has to clear it, as `texts` never changes. That it is a Map and not a plain object matters,
 * because ids come from outside: 'constructor' finds nothing here, where an object would hand out
 * something inherited. Callers get the very entry that is kept, so whoever changed a name in it
 * would change it for later callers too.
 */
let agents: Map<string, { name: string; description: string }> | undefined

/**
 * Turns the lines into a Map, one entry for each. `trim` has to come before `split`: the text
 * begins with the line break after its opening backtick, which would otherwise give an empty first
 * line, stored under 'ruvo-core-' with an empty name and no description. An empty line further
 * down isn't caught and would leave just such an entry. The order of the lines means nothing,
 * since entries are found by id, but a number may stand there only once: of two lines with the
 * same one the later would win without a word.
 */
const read = () =>
  new Map(
    texts
      .trim()
      .split('\n')
      .map((line) => {
        // Cuts by position first, then by separator. The number takes three places and a space the
        // fourth, so `slice(4)` begins at the name: '049 BI Analyst | Builds dashboards' becomes
        // 'BI Analyst | Builds dashboards', and that falls into its two parts. The separator
        // includes its spaces, so neither part needs trimming, and a bare '|' would not divide.
        // Only the first two parts are taken: another ' | ' within a description would cut off
        // what follows it. A line without the separator gives a name with no description, and
        // labels.ts then falls back on the record's own words.
        const [name, description] = line.slice(4).split(' | ')
        // The key is the whole id, with the number's zeros kept as text: '001' gives
        // 'ruvo-core-001', while 'ruvo-core-1' finds nothing. An id that isn't here gets
        // undefined, which labels.ts takes as the sign to use its fallback. Numbers must keep to
        // three digits: from a line that began with '1000' only '100' would reach the key, and the
        // name would begin with a space. labels.ts takes the description for the agent's role as
        // well, so a sentence in the table has to read well in both places.
        return [`ruvo-core-${line.slice(0, 3)}`, { name, description }]
      }),
  )

/** Nothing for agents that people have made. */
export const englishAgent = (id: string) => (agents ??= read()).get(id)
